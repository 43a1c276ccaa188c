/*
 * Draws the first screen: the introduction pages or a full picture, and below or beside them a
 * panel with the buttons to register and sign in. The edition's settings decide which of these
 * parts appear, and useIntro supplies the pages. Registering goes through beginRegistration, so
 * that an unfinished registration is offered before a new one starts, whereas signing in opens its
 * screen directly.
 */
import { Image, StatusBar, StyleSheet, Text, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { EditionPictures, Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { wp } from '#/config/look/sizes'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { MyIndicatorViewPager } from '#/ui/screen/MyIndicatorViewPager'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import { beginRegistration, type IntroPage, useIntro } from './useIntro'

/**
 * Picks one of three cases in a fixed order: no picture, the edition's logo, or the page's own
 * picture. Switching pictures off therefore wins over the logo setting.
 */
function PagePicture({ image }: Pick<IntroPage, 'image'>) {
  // The empty view still takes a height of 50, so the title keeps some distance from the top of
  // the centred group.
  if (!EditionConfig.showImageInIntro) return <View style={styles.noPicture} />
  // The logo is the same on all pages and takes its size from the edition, which overrides nothing
  // but the size.
  if (EditionConfig.showLogoInIntro) {
    return (
      <Image
        source={EditionPictures.ic_splash_logo}
        style={[styles.tinted, EditionConfig.introImageSize]}
        resizeMode="contain"
      />
    )
  }
  // The tint paints the visible parts of the picture white, so its own colours do not show.
  return <Image source={Images[image]} style={[styles.tinted, styles.picture]} resizeMode="contain" />
}

function Page({ image, title, description }: IntroPage) {
  return (
    <View style={styles.page}>
      <PagePicture image={image} />
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      {EditionConfig.showDescriptionTextIntro && <Text style={styles.description}>{description}</Text>}
    </View>
  )
}

/**
 * The picture's name serves as the key, so two pages must not share a picture.
 */
function Pages({ pages }: { pages: IntroPage[] }) {
  return (
    <MyIndicatorViewPager
      containerStyle={styles.fill}
      showDots
      CircleStyle={styles.dot}
      selectedCircleStyle={styles.currentDot}
    >
      {pages.map(page => (
        <Page key={page.image} {...page} />
      ))}
    </MyIndicatorViewPager>
  )
}

/** The first screen of a driver who is not signed in. */
export function IntroScreen() {
  // Has to run even where the edition hides the pages, because the hook also clears the earlier
  // driver and offers the unfinished registration.
  const pages = useIntro()
  // Upright, the pages take the height that the panel leaves. Turned, both stand in a row with
  // flex 1 and share the width equally.
  const isTurned = useIsTurned()
  return (
    <View style={[styles.screen, isTurned && styles.turned]}>
      <StatusBar translucent backgroundColor="transparent" barStyle="light-content" />
      {EditionConfig.introImage ? (
        <View style={styles.fill}>
          <Image source={EditionPictures.ic_login} resizeMode="stretch" style={StyleSheet.absoluteFill} />
          {!EditionConfig.dontShowIntro && <Pages pages={pages} />}
        </View>
      ) : (
        <View style={styles.pages}>
          <Pages pages={pages} />
        </View>
      )}
      <View style={[styles.panel, isTurned && styles.beside]}>
        <Text style={styles.welcome}>
          {Strings.formatString(Strings.WelcomeDriverApp, EditionConfig.appDisplayName)}
        </Text>
        <View style={styles.buttons}>
          {EditionConfig.driverRegisterEnabled && (
            <Button bordered title={Strings.btnRegister} style={styles.button} onPress={beginRegistration} />
          )}
          <Button
            title={Strings.btnSignIn}
            style={styles.button}
            onPress={() => NavigationService.navigate('LoginWithPassword')}
          />
        </View>
      </View>
    </View>
  )
}

/**
 * Where a style spreads textStyle, the entries after it win, such as lineHeight. With registration
 * switched off, the one remaining button fills the row through its flex.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.Defaultwhite },
  fill: { flex: 1 },
  pages: { flex: 1, backgroundColor: Colors.PrimaryColor700 },
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: SizeScale.size32,
    paddingBottom: SizeScale.size40,
  },
  // On a phone held sideways the picture shrinks to leave room for the text.
  tinted: { flexShrink: 1, tintColor: Colors.Defaultwhite },
  picture: { width: wp(50), height: wp(50) },
  noPicture: { height: 50 },
  title: { ...textStyle('bold', 24, Colors.Defaultwhite), marginTop: SizeScale.size32, textAlign: 'center' },
  description: {
    ...textStyle('regular', 16, Colors.Whitetransparent84),
    marginTop: SizeScale.size12,
    lineHeight: SizeScale.size24,
    textAlign: 'center',
  },
  dot: { backgroundColor: Colors.Whitetransparent70, opacity: 0.5 },
  currentDot: { backgroundColor: Colors.Defaultwhite },
  panel: { padding: SizeScale.size24 },
  turned: { flexDirection: 'row' },
  beside: { flex: 1, justifyContent: 'center' },
  welcome: { ...textStyle('semibold', 22), lineHeight: SizeScale.size30 },
  buttons: { flexDirection: 'row', gap: SizeScale.size16, marginTop: SizeScale.size24 },
  button: { flex: 1 },
})

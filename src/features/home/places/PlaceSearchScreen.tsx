/*
 * Puts a back button and a search field above whatever content the caller passes in. It keeps no
 * state: the text comes in as a prop and each change goes out through onChangeText. Searching and
 * showing results are left to the caller.
 */
import type { ReactNode, Ref } from 'react'
import { I18nManager, StatusBar, StyleSheet, TextInput, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /**
   * The field is controlled, so the caller must feed each change back here, or the typed letters
   * vanish again.
   */
  text: string
  /**
   * Paints both the status bar and the header, so the two look like one area.
   */
  backgroundColor?: string
  autoFocus?: boolean
  /**
   * Gives the caller the input itself, for instance to focus it from code.
   */
  fieldRef?: Ref<TextInput>
  onChangeText: (text: string) => void
  onFocus: () => void
  onBack: () => void
  children: ReactNode
}

/** A screen whose header is a search field. */
export function PlaceSearchScreen({
  text,
  backgroundColor = Colors.PrimaryColor500,
  fieldRef,
  onBack,
  children,
  ...field
}: Props) {
  // The remaining props are spread first on the input, so the fixed ones after them, such as value
  // and returnKeyType, win over a prop of the same name.
  return (
    <MainContainer isWide>
      <StatusBar translucent backgroundColor={backgroundColor} barStyle="light-content" />
      <View style={[styles.header, { backgroundColor }]}>
        <ImageButton
          aria-label="Back"
          source={Images.ic_BackWhiteIcon}
          style={I18nManager.getConstants().isRTL && styles.mirrored}
          containerStyle={styles.back}
          onPress={onBack}
        />
        <TextInput
          {...field}
          ref={fieldRef}
          aria-label={Strings.Searchhere}
          placeholder={Strings.Searchhere}
          placeholderTextColor={Colors.BlackColor600}
          value={text}
          selectTextOnFocus
          autoCorrect={false}
          returnKeyType="search"
          style={styles.field}
        />
      </View>
      {children}
    </MainContainer>
  )
}

/**
 * The translucent status bar lies over the screen, so its height counts twice in the header: as
 * padding that moves the content below it, and in the minimum height, so that this padding takes
 * no room from the field. With a bar of 24, both grow by 24. The mirrored style flips the back
 * arrow for right-to-left languages.
 */
const styles = StyleSheet.create({
  header: {
    minHeight: SizeScale.size56 + (StatusBar.currentHeight ?? 0),
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size4,
    paddingTop: StatusBar.currentHeight ?? 0,
    paddingStart: SizeScale.size4,
    paddingEnd: SizeScale.size12,
  },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  mirrored: { transform: [{ scaleX: -1 }] },
  field: {
    ...textStyle('regular', 17),
    flex: 1,
    minWidth: 0,
    height: SizeScale.size40,
    paddingHorizontal: SizeScale.size12,
    borderRadius: SizeScale.size8,
    backgroundColor: Colors.Defaultwhite,
  },
})

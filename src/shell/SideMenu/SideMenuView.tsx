/*
 * Lays out the menu: a coloured head with the close button, the help and the profile, then the
 * scrolling rows with the version beneath them. Data and most actions come in through the props,
 * so the view keeps no state of the driver. The help and the profile are exceptions: they open
 * their screens directly through NavigationService, and the view does not close the menu for them.
 */
import { ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { MainContainer } from '#/ui/screen/MainContainer'
import { moreBeneath } from '#/ui/screen/moreBeneath'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { textStyle } from '#/ui/textStyle'
import type { MenuItem } from './MenuItem'
import { OnlineSwitch } from './OnlineSwitch'
import { SideMenuRow } from './SideMenuRow'
import type { DrawerNavigation } from './useSideMenu'

/**
 * The rows must have different routes, because the route is the key of a row in the list.
 */
type Props = {
  navigation: DrawerNavigation
  MenuItem: MenuItem[]
  /** Called with the pressed row. In spite of the name, that may be any row. */
  onPressLogout: (item: MenuItem) => void
  /** Goes offline. */
  onClickedOnline: () => void
  /**
   * The full name, already joined from its parts.
   */
  user: string
  /**
   * The dial code and the number as one text.
   */
  mobile: string
  /**
   * Empty if the driver has no picture. It is passed on as the address of the photo even then.
   */
  image: string
  /**
   * Decides two things: whether the switch is shown and whether the sign-out row is disabled.
   */
  isOnline: boolean
  /**
   * Comes without the leading "v", which is added on drawing. An empty text stays empty, so no
   * lone "v" appears.
   */
  version: string
}

/**
 * closeDrawer is wrapped in a function, so that it does not receive the press event as an
 * argument.
 */
const Header = ({ navigation }: Pick<Props, 'navigation'>) => (
  <View style={styles.header}>
    <ImageButton
      aria-label="Close"
      source={Images.ic_CloseWhiteIcon}
      containerStyle={styles.option}
      onPress={() => navigation.closeDrawer()}
    />
    <Clickable style={styles.option} onPress={() => NavigationService.navigate('HelpList')}>
      <Text style={styles.help}>{Strings.HELP}</Text>
    </Clickable>
  </View>
)

/**
 * The switch stands beside the pressable profile and not inside it, so going offline does not open
 * PersonalInfo as well. The type also admits props that are not used here, because the view
 * spreads all its remaining props into it.
 */
const Profile = ({ user, mobile, image, isOnline, onClickedOnline }: Omit<Props, 'navigation'>) => (
  <View style={styles.profile}>
    <Clickable style={styles.driver} onPress={() => NavigationService.navigate('PersonalInfo')}>
      <MyNetworkImage source={{ uri: image }} style={styles.photo} />
      <View style={styles.fill}>
        <Text style={styles.name}>{user}</Text>
        <Text style={styles.mobile}>{mobile}</Text>
      </View>
    </Clickable>
    {isOnline && <OnlineSwitch onChange={onClickedOnline} />}
  </View>
)

/** On a phone held sideways the profile stands beside the rows, which need the height. */
export function SideMenuView({ navigation, ...props }: Props) {
  // Upright, the head takes the height that it needs and the rows get the rest. Turned, the outer
  // view becomes a row, and fill gives the head and the list an equal share of the width.
  const isTurned = useIsTurned()
  return (
    <MainContainer isWide>
      <View style={[styles.fill, isTurned && styles.turned]}>
        <View style={[styles.head, isTurned && styles.fill]}>
          <Header navigation={navigation} />
          <Profile {...props} />
        </View>
        <View style={styles.fill}>
          <ScrollView style={styles.list} contentContainerStyle={styles.rows}>
            {props.MenuItem.map(item => (
              <SideMenuRow
                key={item.route}
                item={item}
                isOnline={props.isOnline}
                onPress={() => props.onPressLogout(item)}
              />
            ))}
          </ScrollView>
          <Text style={styles.version}>{props.version && `v${props.version}`}</Text>
        </View>
      </View>
    </MainContainer>
  )
}

/**
 * StatusBar.currentHeight has a value on Android only, so the header falls back to no padding
 * elsewhere. The list takes the height that the version leaves over, which keeps the version in
 * view while the rows scroll. The close button and the help are at least 44 in both directions, so
 * that a finger can hit them.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { flex: 1, ...moreBeneath },
  turned: { flexDirection: 'row' },
  head: { backgroundColor: Colors.PrimaryColor700 },
  header: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingTop: StatusBar.currentHeight ?? 0,
    paddingHorizontal: SizeScale.size4,
  },
  option: { minWidth: 44, minHeight: 44, justifyContent: 'center', padding: SizeScale.size16 },
  help: { color: Colors.Defaultwhite, fontFamily: Fonts.name.bold, fontSize: Fonts.size._17px },
  profile: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size20,
    paddingBottom: SizeScale.size24,
  },
  driver: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: SizeScale.size16 },
  photo: {
    width: SizeScale.size64,
    height: SizeScale.size64,
    borderWidth: 2,
    borderColor: Colors.Defaultwhite,
    borderRadius: SizeScale.size32,
  },
  name: textStyle('bold', 20, Colors.Defaultwhite),
  mobile: {
    ...textStyle('regular', 16, Colors.Defaultwhite),
    marginTop: SizeScale.size4,
  },
  rows: { paddingVertical: SizeScale.size8 },
  version: {
    padding: SizeScale.size16,
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
})

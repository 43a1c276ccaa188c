/*
 * Builds the rows of the side menu from the edition, the device and the module switches of the
 * company, in the order in which they are shown. A row only describes itself: its route is either
 * a screen to open or one of the actions FreshChat, rate_us and Logout, which the caller has to
 * carry out. The list is a snapshot, so the caller must build it again when company_config
 * changes.
 */
import type { ImageURISource } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { hasSupportChat } from '#/config/edition/hasSupportChat'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { SessionRecord } from '#/core/store/SessionRecord'
import { device } from '#/platform/device'
import { Strings } from '#/strings/Strings'

/** One row of the side menu. */
export type MenuItem = {
  /**
   * Read from Strings when the list is built, so a list that already exists keeps its old titles.
   */
  title: string
  image: ImageURISource
  /** The screen that the row opens, or another action. */
  route:
    | Extract<
        RouteName,
        | 'Home'
        | 'EarningsMain'
        | 'SummaryMain'
        | 'WalletList'
        | 'MySucscriptionDetail'
        | 'DriverRatings'
        | 'Notifications'
        | 'Settings'
        | 'ReferandEarn'
        | 'Rewards'
        | 'IncentiveList'
      >
    | 'FreshChat'
    | 'rate_us'
    | 'Logout'
  /**
   * Recolours the icon. Without it the image is drawn in its own colours.
   */
  tintColor?: string
  /**
   * Marks the row that is disabled while the driver is online.
   */
  isLogout?: true
  /** Called when the driver presses the mark that explains why the row is disabled. */
  onPress?: () => void
}

/** The rows that this edition and company offer. */
export function getMenuItems(
  { company_config }: Pick<SessionRecord, 'company_config'>,
  onLogoutInfo: () => void,
): MenuItem[] {
  // The settings of the company may not have arrived yet. Then modules is undefined, no comparison
  // with 'Y' holds, and the referral, reward and incentive rows are left out.
  const modules = company_config?.module_config
  // A row that is not offered leaves false in its place, so the order of this array is the order
  // of the menu. On Android with no extras 10 rows remain; with the support chat and all three
  // modules there are 14.
  const items: (MenuItem | false)[] = [
    { title: Strings.Home, image: Images.ic_SideHomeIcon, route: 'Home' },
    { title: Strings.EarningsTitle, image: Images.ic_SideEarningIcon, route: 'EarningsMain' },
    { title: Strings.SummaryHeaderTitle, image: Images.ic_SideSummaryIcon, route: 'SummaryMain' },
    { title: Strings.Wallet, image: Images.ic_SideWalletIcon, route: 'WalletList' },
    {
      title: Strings.MySubscriptionHeaderTitle,
      image: Images.ic_SideMySubscriptionIcon,
      route: 'MySucscriptionDetail',
    },
    { title: Strings.RatingsTitle, image: Images.ic_SideRatingsIcon, route: 'DriverRatings' },
    {
      title: Strings.NotificationsHeaderTitle,
      image: Images.ic_SideNotificationIcon,
      route: 'Notifications',
    },
    hasSupportChat() && { title: 'Support', image: Images.ic_SideSupportIcon, route: 'FreshChat' },
    { title: Strings.SettingHeaderTitle, image: Images.ic_SideSettingIcon, route: 'Settings' },
    modules?.referral_enabled === 'Y' && {
      title: Strings.refer_n_earn,
      image: Images.ic_SideReferAFriendIcon,
      route: 'ReferandEarn',
    },
    modules?.reward_enabled === 'Y' && {
      title: Strings.MyRewardsHeaderTitle,
      image: Images.ic_reward,
      route: 'Rewards',
    },
    modules?.incentive_enabled === 'Y' && {
      title: Strings.incentives,
      image: Images.ic_incentive_dashboard,
      route: 'IncentiveList',
      tintColor: Colors.BlackColor900,
    },
    (device.isAndroid || !!EditionConfig.appStoreReferUrl) && {
      title: Strings.rate_us,
      image: Images.ic_SideMenuRateUsIcon,
      route: 'rate_us',
    },
    {
      title: Strings.LogoutTitle,
      image: Images.ic_SideLogOutIcon,
      route: 'Logout',
      isLogout: true,
      onPress: onLogoutInfo,
    },
  ]
  // The conditions above give either a row or false, so comparing with false removes exactly the
  // rows that are not offered.
  return items.filter(item => item !== false)
}

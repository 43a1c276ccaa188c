/*
 * Maps the routes of the driver's account to their screens and looks. Each screen goes through
 * `onDemand`, which registers its loader as soon as this table is evaluated but imports the script
 * later: when the screen first opens or, for rows with `inMenu`, when `loadMenuScreens` runs. The
 * navigator gets the wrapper at once and need not know whether the script is there. No row is
 * urgent, so signing in loads none of these scripts ahead.
 */
import type { AccountParams } from '#/core/navigation/params/account'
import { onDemand } from '#/shell/onDemand'
import { inMenu, type Routes, slide } from './Route'

/**
 * The type demands a row for each route in `AccountParams`, so a new route needs its params and
 * its row together. `inMenu` must be the second argument of `onDemand`; spread into the row like
 * `slide`, it would not reach the list of loaders. The two are independent: `HelpList` is loaded
 * with the menu but has no slide. For example, opening the menu fetches `Settings`, and a later
 * press shows it without the spinner if the script has arrived, while `EditProfile` is fetched
 * only when it opens. Each loader picks a named export, because `onDemand` expects the component
 * itself and not its module.
 */
export const accountRoutes: Routes<AccountParams> = {
  ChangeLanguage: {
    screen: onDemand(
      async () => (await import('#/features/account/ChangeLanguage/ChangeLanguage')).ChangeLanguage,
    ),
  },
  PromoWebView: {
    screen: onDemand(async () => (await import('#/features/account/PromoWebView/PromoWebView')).PromoWebView),
  },
  MySucscriptionDetail: {
    screen: onDemand(
      async () =>
        (await import('#/features/account/Subscriptions/MySucscriptionDetail')).MySucscriptionDetail,
      inMenu,
    ),
    ...slide,
  },
  SubscribeNow: {
    screen: onDemand(async () => (await import('#/features/account/SubscribeNow/SubscribeNow')).SubscribeNow),
    ...slide,
  },
  TaxiSubscription: {
    screen: onDemand(
      async () => (await import('#/features/account/Subscriptions/TaxiSubscription')).TaxiSubscriptionScreen,
    ),
  },
  Settings: {
    screen: onDemand(async () => (await import('#/features/account/Settings/Settings')).Settings, inMenu),
    ...slide,
  },
  MyProfileMain: {
    screen: onDemand(
      async () => (await import('#/features/account/PersonalInfo/MyProfileMain')).MyProfileMain,
    ),
  },
  EditBankAccount: {
    screen: onDemand(
      async () => (await import('#/features/account/EditBankAccount/EditBankAccount')).EditBankAccount,
    ),
    ...slide,
  },
  ViewEditDocumentsDriver: {
    screen: onDemand(
      async () =>
        (await import('#/features/account/Documents/ViewEditDocumentsDriver')).ViewEditDocumentsDriver,
    ),
    ...slide,
  },
  EditProfile: {
    screen: onDemand(async () => (await import('#/features/account/EditProfile/EditProfile')).EditProfile),
    ...slide,
  },
  ChangePassword: {
    screen: onDemand(
      async () => (await import('#/features/account/ChangePassword/ChangePassword')).ChangePassword,
    ),
  },
  CmsPage: { screen: onDemand(async () => (await import('#/features/account/CmsPage/CmsPage')).CmsPage) },
  HelpList: {
    screen: onDemand(async () => (await import('#/features/account/Help/HelpList')).HelpList, inMenu),
  },
  HelpDetails: {
    screen: onDemand(async () => (await import('#/features/account/Help/HelpDetails')).HelpDetails),
  },
  NotificationDetails: {
    screen: onDemand(
      async () => (await import('#/features/account/Notifications/NotificationDetails')).NotificationDetails,
    ),
    ...slide,
  },
  EmergencyContacts: {
    screen: onDemand(
      async () => (await import('#/features/account/EmergencyContacts/EmergencyContacts')).EmergencyContacts,
    ),
  },
  ContactList: {
    screen: onDemand(async () => (await import('#/features/account/ContactList/ContactList')).ContactList),
  },
  Notifications: {
    screen: onDemand(
      async () => (await import('#/features/account/Notifications/Notifications')).Notifications,
      inMenu,
    ),
    ...slide,
  },
  PersonalInfo: {
    screen: onDemand(
      async () => (await import('#/features/account/PersonalInfo/PersonalInfo')).PersonalInfo,
      inMenu,
    ),
  },
  UpdatePhoneNumber: {
    screen: onDemand(
      async () => (await import('#/features/account/UpdatePhoneNumber/UpdatePhoneNumber')).UpdatePhoneNumber,
    ),
    ...slide,
  },
}

/*
 * Supplies the rows for the driver's account, settings, help and notifications. Every route here
 * shows `PlainScreen`, so the rows differ only in whether they slide in from the right.
 */
import type { AccountParams } from '#/app/core/navigation/params/account'
import { PlainScreen } from '#/app/shell/PlainScreen'
import { type Routes, slide } from './Route'

/**
 * `Routes` demands a row for each key of `AccountParams` that is also a `RouteName`, and each row
 * needs a screen, hence the explicit `PlainScreen`.
 */
export const accountRoutes: Routes<AccountParams> = {
  ChangeLanguage: { screen: PlainScreen },
  PromoWebView: { screen: PlainScreen },
  MySucscriptionDetail: { screen: PlainScreen, ...slide },
  SubscribeNow: { screen: PlainScreen, ...slide },
  TaxiSubscription: { screen: PlainScreen },
  Settings: { screen: PlainScreen, ...slide },
  MyProfileMain: { screen: PlainScreen },
  EditBankAccount: { screen: PlainScreen, ...slide },
  ViewEditDocumentsDriver: { screen: PlainScreen, ...slide },
  EditProfile: { screen: PlainScreen, ...slide },
  ChangePassword: { screen: PlainScreen },
  CmsPage: { screen: PlainScreen },
  HelpList: { screen: PlainScreen },
  HelpDetails: { screen: PlainScreen },
  NotificationDetails: { screen: PlainScreen, ...slide },
  EmergencyContacts: { screen: PlainScreen },
  ContactList: { screen: PlainScreen },
  Notifications: { screen: PlainScreen, ...slide },
  PersonalInfo: { screen: PlainScreen },
  UpdatePhoneNumber: { screen: PlainScreen, ...slide },
}

import type { Id } from '#/base/ids'
import type { OwnerType } from '#/config/codes/Constants'

/** `number` is a text, because in some countries phone numbers begin with a zero that must be dialled. */
export type PickedContact = { name: string; dial_code: number; number: string }

/** The past job that an issue is about. */
type AboutJob = { trip_id?: Id; trip_type?: number }

export type AccountParams = {
  Settings: undefined
  /** `source` is the page itself, as HTML. */
  PromoWebView: { title: string; source?: string }
  CmsPage: { title: string; pageName: 'terms_of_use' | 'privacy_policy' | 'about_us' }
  MySucscriptionDetail: undefined
  TaxiSubscription: { serviceType: number }
  /** `onSubscribed` is called before the screen closes. */
  SubscribeNow: { serviceType: number; onSubscribed?: () => void }
  PersonalInfo: undefined
  MyProfileMain: undefined
  EditProfile:
    | {
        /** Called when the texts are saved. The screen has closed then, unless a new photo could not be uploaded. */
        onSaved?: () => void
      }
    | undefined
  EditBankAccount: undefined
  /** 1 for the driver's documents, 2 for his vehicle's. */
  ViewEditDocumentsDriver: { type?: OwnerType } | undefined
  ChangePassword: undefined
  UpdatePhoneNumber: undefined
  HelpList: AboutJob | undefined
  HelpDetails: AboutJob & { title: string; description: string }
  Notifications: undefined
  NotificationDetails: { text?: string }
  EmergencyContacts: undefined
  /** `onDone` is called when the screen has closed. */
  ContactList: { forEmergency?: boolean; onDone?: (contacts: PickedContact[]) => void }
  ChangeLanguage: { edit?: boolean } | undefined
}

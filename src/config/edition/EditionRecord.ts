import type { StringKey } from '#/strings/Strings'
import type { defaultEdition, MapLayerOption, PaymentOptions, Size } from './defaultEdition'

/** Settings that only some editions have. */
type EditionExtras = {
  androidPackageName: string
  /** The path of the application in the iOS store: its name there, "/id" and the number. */
  appStoreReferUrl: string
  /** Two letters. If absent, the country is found by the phone's IP address. */
  defaultCountryCode: string
  /** The keyboard for password fields. */
  passwordInputType: 'numeric'
  profilePicOptional: boolean
  profilePicToolTipVisible: boolean
  driverNameNonEditable: boolean
  driverImageNonEditable: boolean
  /** The driver picks his bank from this list, and does not type its name. */
  fixBanksArray: readonly { readonly id: number; readonly bank_name: string; readonly bank_code: string }[]
  showIfsc: boolean
  showBankAccountType: boolean
  skipBankDetailsDisabled: boolean
  /** The introduction shows in front of the picture `ic_login`. */
  introImage: boolean
  dontShowIntro: boolean
  showLogoInIntro: boolean
  repeatRequestSound: boolean
  showTaxDetailsInFareBreakdown: boolean
  waitingTimerEnabled: boolean
  /** Seconds after which the driver is asked whether the waiting timer should run. */
  waitingTimerPopupInterval: number
  /** Metres. If absent, 10 is used. */
  waitingTimerStartMeterInterval: number
  /** Metres. If absent, 50 is used. */
  waitingTimerStopMeterInterval: number
  /** For the bank gateway whose requests are signed. The password for the signature is never part of the page. */
  payment_gateway_credentials: {
    readonly MERCHANT_ACC_NO: string
    readonly TRANSACTION_TYPE: string
    readonly RESPONSE_TYPE: string
  }
  /** The support chat. */
  freshchatConfigs: { readonly APP_ID: string; readonly APP_KEY: string; readonly BotTopicName?: string }
  extraData: { readonly appFlyerData: { readonly dev_key: string; readonly ios_app_id: string } }
}

export type EditionRecord = Readonly<typeof defaultEdition & Partial<EditionExtras>>

/** A fixed text, or the key of a text in `Strings`. */
export type RowText = string | { readonly key: StringKey }

/** A size whose width may be given as a percentage of the screen's. */
export type RowSize = Omit<Size, 'width'> & { readonly width: number | `${number}%` }

/** Keys and credentials. They come from the environment of the build, so no edition file may contain them. */
type Secret = 'uuid' | 'deploymentKey' | 'payment_gateway_credentials' | 'freshchatConfigs' | 'extraData'

/** Fields that an edition file may write in a simpler form. */
type Simplified = {
  splashImageSize: RowSize
  introImageSize: RowSize
  payment_gateway_names: PaymentOptions<RowText>
  mapLayerOptions: readonly (Omit<MapLayerOption, 'title'> & { readonly title: RowText })[]
}

/** The settings in which one edition differs from the default. */
export type EditionRow = Partial<Omit<EditionRecord, Secret | keyof Simplified> & Readonly<Simplified>> &
  Pick<EditionRecord, 'appDisplayName'> &
  Readonly<Pick<EditionExtras, 'androidPackageName'>>

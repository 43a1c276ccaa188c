import type { StringKey } from '#/strings/Strings'
import type { defaultEdition, MapLayerOption, PaymentOptions, Size } from './defaultEdition'

/** What only some editions set. */
type EditionExtras = {
  androidPackageName: string
  /** Path in the iOS store: a slug, "/id" and the number. */
  appStoreReferUrl: string
  /** Two letters; without them the phone's public address tells the country. */
  defaultCountryCode: string
  /** Keyboard of the password fields. */
  passwordInputType: 'numeric'
  profilePicOptional: boolean
  profilePicToolTipVisible: boolean
  driverNameNonEditable: boolean
  driverImageNonEditable: boolean
  /** The driver picks his bank from these in place of typing it. */
  fixBanksArray: readonly { readonly id: number; readonly bank_name: string; readonly bank_code: string }[]
  showIfsc: boolean
  showBankAccountType: boolean
  skipBankDetailsDisabled: boolean
  /** The intro stands on the picture `ic_login`. */
  introImage: boolean
  dontShowIntro: boolean
  showLogoInIntro: boolean
  repeatRequestSound: boolean
  showTaxDetailsInFareBreakdown: boolean
  waitingTimerEnabled: boolean
  /** Seconds after which the driver is asked whether the waiting timer should run. */
  waitingTimerPopupInterval: number
  /** Metres; readers take 10 when it is absent. */
  waitingTimerStartMeterInterval: number
  /** Metres; readers take 50 when it is absent. */
  waitingTimerStopMeterInterval: number
  /** Of the bank gateway whose requests are signed. The password of the signature stays off the page. */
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

/** A text as it stands, or one of `Strings`. */
export type RowText = string | { readonly key: StringKey }

/** The width may be a share of the screen's. */
export type RowSize = Omit<Size, 'width'> & { readonly width: number | `${number}%` }

/** Keys and credentials come from the build's environment. */
type Secret = 'uuid' | 'deploymentKey' | 'payment_gateway_credentials' | 'freshchatConfigs' | 'extraData'

/** Formed from something simpler that a row can hold. */
type Worked = {
  splashImageSize: RowSize
  introImageSize: RowSize
  payment_gateway_names: PaymentOptions<RowText>
  mapLayerOptions: readonly (Omit<MapLayerOption, 'title'> & { readonly title: RowText })[]
}

/** What one edition changes of the default record. */
export type EditionRow = Partial<Omit<EditionRecord, Secret | keyof Worked> & Readonly<Worked>> &
  Pick<EditionRecord, 'appDisplayName'> &
  Readonly<Pick<EditionExtras, 'androidPackageName'>>

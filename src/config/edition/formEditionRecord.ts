import type { RunSettings } from '#/base/BuildSettings'
import { wp } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { defaultEdition, isList, type PaymentOptions, type Size } from './defaultEdition'
import type { EditionRecord, EditionRow, RowSize, RowText } from './EditionRecord'

const textOf = (text: RowText): string => (typeof text === 'string' ? text : Strings[text.key])

const sizeOf = ({ width, height }: RowSize): Size => ({
  width: typeof width === 'number' ? width : wp(Number.parseFloat(width)),
  height,
})

function namesOf(names: PaymentOptions<RowText>): PaymentOptions<string> {
  if (isList(names)) return names.map(textOf)
  return Object.fromEntries(Object.entries(names).map(([company, list]) => [company, list.map(textOf)]))
}

/** The edition's keys and credentials. Those that the build does not set are absent. */
function keysOf(settings: typeof RunSettings, os: 'android' | 'ios'): Partial<EditionRecord> {
  const { CHAT_APP_ID, CHAT_APP_KEY, CHAT_TOPIC, ATTRIBUTION_KEY, ATTRIBUTION_IOS_APP_ID, MERCHANT_ACC_NO } =
    settings
  return {
    uuid: settings.EDITION_API_KEY ?? '',
    // Both systems load the same build. Without a key, an iPhone would also take one that nobody has signed.
    deploymentKey: (os === 'ios' && settings.UPDATE_KEY_IOS) || settings.UPDATE_KEY_ANDROID || '',
    ...(CHAT_APP_ID &&
      CHAT_APP_KEY && {
        freshchatConfigs: {
          APP_ID: CHAT_APP_ID,
          APP_KEY: CHAT_APP_KEY,
          BotTopicName: CHAT_TOPIC || undefined,
        },
      }),
    ...(ATTRIBUTION_KEY && {
      extraData: { appFlyerData: { dev_key: ATTRIBUTION_KEY, ios_app_id: ATTRIBUTION_IOS_APP_ID ?? '' } },
    }),
    ...(MERCHANT_ACC_NO && {
      payment_gateway_credentials: { MERCHANT_ACC_NO, TRANSACTION_TYPE: '2', RESPONSE_TYPE: 'HTTP' },
    }),
  }
}

/** Makes the settings of an edition from the defaults, its own settings, and the keys of the build. */
export function formEditionRecord(
  row: EditionRow,
  settings: typeof RunSettings,
  os: 'android' | 'ios',
): EditionRecord {
  const { splashImageSize, introImageSize, payment_gateway_names, mapLayerOptions, ...plain } = row
  return {
    ...defaultEdition,
    ...plain,
    ...keysOf(settings, os),
    ...(splashImageSize && { splashImageSize: sizeOf(splashImageSize) }),
    ...(introImageSize && { introImageSize: sizeOf(introImageSize) }),
    ...(payment_gateway_names && { payment_gateway_names: namesOf(payment_gateway_names) }),
    ...(mapLayerOptions && {
      mapLayerOptions: mapLayerOptions.map(({ title, ...layer }) => ({
        ...layer,
        // A getter, so that the title is read while drawing and follows the driver's language.
        get title() {
          return textOf(title)
        },
      })),
    }),
  }
}

// All settings that a build reads from its environment. Those that are not set have the values of the sample edition.
import { loadEnv } from 'vite'

/** The four texts that identify the build. They are compiled into the script. */
const TEXTS = {
  APP_NAME: 'SampleTaxi',
  COMPANY_ID: '900',
  /** If empty, the edition's `androidPackageName` is used for the application store. */
  APPLICATION_ID: '',
  VERSION_CODE: '1',
}

/**
 * Addresses and keys. They are written into the page, beside the script, and everybody who opens the page can read
 * them. So a password that only the back end may know must not be here.
 */
const SETTINGS = {
  CURRENT_ENV: 'live',
  API_BASE_URL: '',
  BASE_URL_LIVE: '',
  BASE_URL_AUTH: '',
  BASE_URL_BASE: '',
  BASE_URL_DRIVER: '',
  BASE_URL_PASSENGER: '',
  BASE_URL_VEHICLE: '',
  BASE_URL_TRANSACTION: '',
  BASE_URL_TRIP_NEW: '',
  BASE_URL_SURGE: '',
  BASE_URL_QUEUE: '',
  BASE_URL_PROMOTION: '',
  BASE_URL_VENDOR: '',
  BASE_URL_DELIVERY: '',
  BASE_URL_PAYMENT: '',
  BASE_URL_PARCEL_DELIVERY: '',
  BASE_URL_CARGO_DELIVERY: '',
  BASE_URL_RENTAL: '',
  EDITION_API_KEY: '',
  UPDATE_KEY_ANDROID: '',
  UPDATE_KEY_IOS: '',
  UPDATE_URL: 'update.json',
  UPDATE_PUBLIC_KEY: '',
  CHAT_APP_ID: '',
  CHAT_APP_KEY: '',
  CHAT_TOPIC: '',
  CHAT_URL: '',
  CHAT_DESK_URL: '',
  CONTACTS_URL: '',
  CALL_MASKING_URL: '',
  CALL_MASKING_CLIENT: '',
  CALL_MASKING_PROGRAM: '',
  CALL_MASKING_SERVICE_PROVIDER: '',
  CALL_MASKING_CONTENT_PROVIDER: '',
  ATTRIBUTION_KEY: '',
  ATTRIBUTION_IOS_APP_ID: '',
  MERCHANT_ACC_NO: '',
  MERCHANT_SETTINGS_PATH: '',
  AMBANK_URL: '',
  SENANGPAY_URL: '',
  SENANGPAY_MERCHANT_ID: '',
  RAZORPAY_CHECKOUT_URL: '',
  PAYSTACK_API_URL: '',
  PAYSTACK_CHECKOUT_URL: '',
  PAYGATE_API_URL: '',
  PAYGATE_NAMESPACE: '',
  FAC_API_URL: '',
  FAC_NAMESPACE: '',
  GREENPAY_TOKEN_URL: '',
  PAYMENTSOS_API_URL: '',
  FLUTTERWAVE_API_URL: '',
  FISERV_API_URL: '',
  FISERV_TOKEN_PATH: 'sandbox/ipp/payments-gateway/v2/payment-tokens',
  NATIVE_PAYMENT_URL: '',
  CARD_SDK_URL: '',
  CRASH_REPORT_URL: '',
  ERROR_REPORT_URL: '',
  REMOTE_LOG_URL: '',
  TAPPED_NOTIFICATION_URL: '',
  PUSH_URL: '',
  PUSH_PUBLIC_KEY: '',
  MQTT_HOST: 'localhost',
  MQTT_URL: '',
  MQTT_USERNAME: '',
  MQTT_PASSWORD: '',
  IP_ECHO_URL: '',
  IP_LOCATION_URL: '',
  LOCATION_URL: '',
  MAP_URL: '',
  MAP_STYLE_URL: '',
  ANALYTICS_URL: '',
  ATTRIBUTION_URL: '',
  STORE_URL: '',
  STORE_REGION: 'us-east-1',
  STORE_BUCKET: '',
  STORE_ACCESS_KEY_ID: '',
  STORE_SECRET_ACCESS_KEY: '',
}

/**
 * The address of the local gateways' pages. It has another origin than the application, and the port at which the
 * application is served.
 */
const GATEWAY_PAGES = 'http://gateways.elsewhere.localhost:{port}/gateways'

/** The addresses of the local back end, which replaces all these services in the "local" environment. */
const LOCAL_SERVICES = {
  ERROR_REPORT_URL: '/api/error_report',
  REMOTE_LOG_URL: '/api/remote_log',
  TAPPED_NOTIFICATION_URL: '/api/push/opening',
  PUSH_URL: '/push',
  CHAT_DESK_URL: '/api/support',
  CONTACTS_URL: '/api/address_book',
  IP_ECHO_URL: '/api/ip_echo',
  IP_LOCATION_URL: '/api/ip_location',
  LOCATION_URL: '/api/simulated_position',
  MAP_URL: '/api/map',
  MAP_STYLE_URL: '/api/map/style.json',
  ANALYTICS_URL: '/api/analytics',
  ATTRIBUTION_URL: '/api/attribution',
  MERCHANT_ACC_NO: '00000000000000000012345',
  MERCHANT_SETTINGS_PATH: 'v3/merchant/settings',
  AMBANK_URL: `${GATEWAY_PAGES}/ambank/`,
  SENANGPAY_URL: `${GATEWAY_PAGES}/senangpay/`,
  SENANGPAY_MERCHANT_ID: '10011072',
  RAZORPAY_CHECKOUT_URL: `${GATEWAY_PAGES}/razorpay/checkout.js`,
  PAYSTACK_API_URL: '/gateways/paystack/',
  PAYSTACK_CHECKOUT_URL: `${GATEWAY_PAGES}/paystack/`,
  PAYGATE_API_URL: '/gateways/paygate/',
  PAYGATE_NAMESPACE: 'urn:payhost',
  FAC_API_URL: '/gateways/fac/',
  FAC_NAMESPACE: 'urn:fac',
  GREENPAY_TOKEN_URL: '/gateways/greenpay/tokenize',
  PAYMENTSOS_API_URL: '/gateways/paymentsos/',
  FLUTTERWAVE_API_URL: '/gateways/flutterwave/',
  FISERV_API_URL: '/gateways/fiserv/',
  NATIVE_PAYMENT_URL: '/gateways/native',
  CARD_SDK_URL: '/gateways/stripe/',
  STORE_URL: '/store',
  STORE_BUCKET: 'photos',
  STORE_ACCESS_KEY_ID: 'LOCALSTOREACCESSKEY0',
  STORE_SECRET_ACCESS_KEY: 'opens/nothing/but/the/local/object/store',
}

/** The keys that a sample edition needs at the local back end. */
const LOCAL_KEYS: Record<string, Partial<RunSettings>> = {
  LarkCabs_901: { CHAT_APP_ID: 'local', CHAT_APP_KEY: 'local' },
}

export type BuildTexts = typeof TEXTS
export type RunSettings = typeof SETTINGS

/**
 * What a build finds in its environment and in `.env`. There a company names its real platform, which no test and no
 * trial may reach. So the "local" environment takes only the edition from that file, and no address or key.
 */
export function readEnvironment(mode: string, folder = process.cwd()): Record<string, string | undefined> {
  const env = loadEnv(mode, folder, '')
  if (env.CURRENT_ENV !== 'local') return env
  const names = ['CURRENT_ENV', ...Object.keys(TEXTS)]
  return { ...process.env, ...Object.fromEntries(names.map(name => [name, env[name]])) }
}

export function readBuildSettings(mode: string, folder?: string) {
  const env = readEnvironment(mode, folder)
  const read = <T extends Record<string, string>>(defaults: T): T =>
    Object.fromEntries(Object.entries(defaults).map(([name, value]) => [name, env[name] || value])) as T
  const texts = read(TEXTS)
  const edition = `${texts.APP_NAME}_${texts.COMPANY_ID}`
  const isLocal = env.CURRENT_ENV === 'local'
  const settings = read(isLocal ? { ...SETTINGS, ...LOCAL_SERVICES, ...LOCAL_KEYS[edition] } : SETTINGS)
  return { texts, settings, edition }
}

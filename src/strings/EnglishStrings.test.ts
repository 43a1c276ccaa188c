/*
 * Guards the English table, which the other languages fall back on. The first two tests go through
 * every key for rules on sections, characters and placeholders. The last two pin single texts
 * whose line breaks, spaces or near-identical keys are easily lost in an edit.
 */
import { expect, test } from 'vitest'
import { cargo, common, EnglishStrings, food, parcel, rental, taxi } from './EnglishStrings'

const sections = [common, taxi, rental, food, parcel, cargo]

test('no key stands in two sections, and the screens read the text of its section', () => {
  const keys = sections.flatMap(section => Object.keys(section))
  // A key is reported when it has stood earlier in the list: with a, b, a, the last one has index
  // 2 but is first found at 0. Merging the sections would let one text silently replace the other.
  expect(keys.filter((key, index) => keys.indexOf(key) < index)).toEqual([])
  for (const section of sections) expect(EnglishStrings).toMatchObject(section)
})

test('each text has plain characters only, and its placeholders are numbered from 0', () => {
  for (const [key, text] of Object.entries(EnglishStrings)) {
    // Allows a line break and the ASCII characters from space to tilde. An empty text, a curly
    // quote or an accented letter fails.
    expect(text, key).toMatch(/^[\n -~]+$/)
    // Whole placeholders are matched first, so a brace that is left over, as in "{4}" or
    // "{brand}", is collected alone and fails below. A text without braces gives null, which makes
    // an empty set.
    const places = new Set(text.match(/\{[0-3]\}|[{}]/g))
    // Only the count decides what is expected: "{0} {2}" has two places, so "{0}" and "{1}" are
    // wanted and the test fails. Repeated placeholders count once.
    expect([...places].sort(), key).toEqual([...places].map((_, index) => `{${index}}`))
  }
})

test.each([
  'no_service_area_assigned',
  'no_subscription_assigned_food',
  'subscription_expired_or_removed_food',
  'Balancecaption',
  'ContactMessage',
  'refer_share_message',
  'reward_share_message',
] as const)('%s keeps its line breaks', key => {
  expect(EnglishStrings[key]).toContain('\n')
})

// The comparison is exact, so spaces at the start or end count: screens may join these texts to a
// name or an amount. Keys such as btnsave and btnSave differ only in case but have different
// texts.
test.each<[keyof typeof EnglishStrings, string]>([
  ['btnsave', 'SAVE'],
  ['btnSave', 'Save'],
  ['TopupCreditWallet', 'Topup Credit Wallet'],
  ['TopupCreditwallet', 'Top up to Creditwallet'],
  ['btnSubmit', 'CONTINUE TRIP'],
  ['trip_no', 'Trip #'],
  ['WelcomeDriver', 'Welcome, '],
  ['Per_Ride_From_Your_Wallet_For_Every_Ride', ' per ride from your credit wallet for every ride.'],
  ['CargoTripDescription', 'You have successfully delivered Cargo. Please Collect cash from '],
  ['you_can_locate_me_at', 'You can track me with this URL: {0} '],
  ['E_parcel_message', 'Enable Parcel service to get request for  document/small parcel delivery.'],
  ['PleaseSelectService', 'Please select the services \nyou want to work on'],
  ['withdraw_payment', 'Withdraw \n {0}'],
  ['WelcomeDriverApp', 'Welcome to \nthe {0} app'],
  ['exchangeRate', 'Exchange rate : {0} {1} = {2} {3}'],
  ['minute', 'min'],
  ['minutes', 'mins'],
  ['tax', '+ Tax'],
  ['discount', '- Promotional Discount'],
  ['RideType', 'Type :'],
  ['Error_1005', 'Your account is blocked, please contact administrator'],
  ['account_blocked_msg', 'Your account is blocked, please contact administrator'],
  ['transaction_type_delivery_vendor_fare', 'Order Payment'],
  ['sessionExpiredMsg', 'Your session has been expired, Please relogin !'],
  ['SelectCountry', 'Select Country / Region'],
])('%s says "%s"', (key, text) => {
  expect(EnglishStrings[key]).toBe(text)
})

import { expect, test } from 'vitest'
import { cargo, common, EnglishStrings, food, parcel, rental, taxi } from './EnglishStrings'

const texts = Object.values<string>({ ...common, ...taxi, ...rental, ...food, ...parcel, ...cargo })

test('holds every text of the six sections', () => {
  const sizes = [common, taxi, rental, food, parcel, cargo].map(section => Object.keys(section).length)

  expect(sizes).toEqual([632, 82, 10, 58, 67, 11])
  expect(texts).toHaveLength(860)
})

test('has a plain text for each key, 57 of them with placeholders and 10 with line breaks', () => {
  expect(texts.filter(text => !/^[\n -~]+$/.test(text))).toEqual([])
  expect(texts.filter(text => /\{[0-3]\}/.test(text))).toHaveLength(57)
  expect(texts.filter(text => text.includes('\n'))).toHaveLength(10)
})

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

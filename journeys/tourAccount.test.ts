/*
 * Walks the driver's page through the ways in, the registration, the settings, the wallet and the
 * earnings, with a tour for each round. Where a screen should stand, a tour hands see a name
 * together with a text, pattern or locator that belongs to this screen. The desk prepares
 * switches, money and failures before the step that needs them. The order within a tour is fixed,
 * because a step starts from the screen that the one before has left.
 */
import { tab } from './deliverySteps'
import { jobRows, openFromMenu } from './earningsSteps'
import { expect } from './journey'
import { holdCalls } from './lostReply'
import { pickPhoto } from './photoSteps'
import {
  button,
  choosePassword,
  enterCode,
  locationNotice,
  openFirstTime,
  signIn,
  signInButton,
} from './steps'
import { goBack, press, tour } from './tourSteps'
import { addCard, choose, openForm, openWallet, resultSheet, typeCard } from './walletSteps'
import { onlineButton } from './workSteps'

tour('the ways in', async ({ page, desk, see }) => {
  const driver = await desk.driver('ready')
  // Held before the page is opened, or the loading screen might be gone before it is seen. The
  // start goes on after release, so the sign-in button can be expected from then on.
  const release = await holdCalls(page, 'base/module_config')
  await page.goto('/')
  await locationNotice(page).getByRole('button').click()
  await see('Splash', /^Loading/)
  release()
  await see('IntroScreen', signInButton(page))
  await signInButton(page).click()
  await page.getByRole('button', { name: /^Select Country/ }).click()
  await see('SelectCountry', 'Albania')
  await goBack(page)
  await page.getByLabel('Mobile Number').fill(driver.phone_number)
  await press(page, 'CONTINUE')
  await see('LoginWithPassword', button(page, 'FORGOT PASSWORD'))
  await press(page, 'FORGOT PASSWORD')
  await see('ForgotPassword', page.getByRole('heading', { name: 'Forgot' }))
  await press(page, 'CONTINUE')
  await see('OtpVerification', button(page, 'VERIFY'))
  await enterCode(page, await desk.codeOf(driver))
  await see('ResetPassword', page.getByLabel('New password'))
  // Names the path of the password call, so that the maintenance answer meets the new password and
  // not an earlier step.
  await desk.do('disturb', { answer: 'maintenance', message: 'Back at noon', path: 'set_password' })
  await choosePassword(page, 'better#5678')
  await see('UnderMaintainance', page.getByRole('heading', { name: 'Under Maintenance' }))
  // It leads to the start, which the analytics have missed the first time.
  await press(page, 'Back')
  // The press merely begins the change of screen. Without this wait the tour could end before the
  // start has been reached.
  await signInButton(page).waitFor()
})

tour('the registration', async ({ page, desk, see }) => {
  // Fills text fields by their exact names, in the order in which they are written. It first waits
  // until no dialog is open, since a list that is just closing, as after the choice of the model,
  // may still cover the fields.
  const fill = async (texts: Record<string, string>) => {
    await expect(page.getByRole('dialog')).toBeHidden()
    for (const [name, text] of Object.entries(texts))
      await page.getByRole('textbox', { name, exact: true }).fill(text)
  }
  // Opens a list by its label and presses an entry in it. Playwright refuses a click on a locator
  // that fits several buttons, hence first().
  const pick = async (label: string, entry: string) => {
    await button(page, label).first().click()
    await press(page, entry)
  }
  // The photo has arrived once its button holds an image with its data in the address. Being
  // attached is enough, whereas waitFor would by default ask for a visible image.
  const photograph = async (name: string) => {
    await pickPhoto(page, button(page, name))
    await button(page, name).locator('img[src^="data:"]').waitFor({ state: 'attached' })
  }
  // Hands in documents one by one. The last button of a document's group opens the choice of a
  // photo, and its text turning to EDIT is the sign to go on to the next.
  const handIn = async (...documents: string[]) => {
    for (const name of documents) {
      const opener = page.getByRole('group', { name }).getByRole('button').last()
      await pickPhoto(page, opener)
      await expect(opener).toHaveText('EDIT')
    }
  }
  await desk.do('configure', { asks_much: 'Y' })
  await openFirstTime(page)
  await press(page, 'REGISTER')
  await page.getByRole('textbox', { name: 'First name' }).waitFor()
  // The first press opened the form, this one sends it empty, so the complaint about the first
  // name appears.
  await press(page, 'REGISTER')
  await see('RegisterBasicDetails', 'Please enter first name')
  await fill({
    'First name': 'Jo',
    'Last name': 'Reed',
    Email: 'jo@example.com',
    'Mobile Number': '2025550177',
    'Home Address': '7 Dove Street',
    'Set Password': 'drive#5678',
  })
  await photograph('Profile photo')
  await press(page, 'REGISTER')
  await button(page, 'VERIFY').waitFor()
  // There is no driver at hand here to ask codeOf for, so the code is taken from the desk's log.
  // From "4821 is your code" the pattern takes 4821, and it stops at the first such text in the
  // log.
  await enterCode(page, /(\d{4}) is your code/.exec(JSON.stringify(await desk.log()))?.[1] ?? '')
  await see('AddBankAccount', page.getByLabel('Bank Name'))
  await fill({ 'Bank Name': 'Town Bank', 'Account Holder Name': 'Jo Reed', 'Account Number': '4711' })
  await press(page, 'NEXT')
  await handIn('Driving licence', 'Identity card')
  await see('UploadDocumentsDriver', 'Identity card')
  await press(page, 'NEXT')
  await see('DriverExtraFields', page.getByLabel('Licence number'))
  await fill({ 'Licence number': 'L-123' })
  await button(page, 'Licence expires').first().click()
  // The button in the form and the field in the dialog share this name, so the search is confined
  // to the dialog.
  await page.getByRole('dialog').getByLabel('Licence expires').fill('2031-05-17')
  await see('DriverExtraFields-date', button(page, 'CONFIRM'))
  await press(page, 'CONFIRM')
  await button(page, 'Languages').first().click()
  await page.getByRole('checkbox', { name: 'English' }).click()
  await see('MultiSelectList', 'Arabic')
  // The form below has a DONE of its own, which is pressed next. The list comes later in the page,
  // so last() takes its button.
  await button(page, 'DONE').last().click()
  // The name of the button now includes the choice. Waiting for it makes sure that the list has
  // handed over its entry before the DONE of the form is pressed.
  await button(page, 'Languages, English').waitFor()
  await press(page, 'DONE', 'OKAY')
  await pick('Brand (Auto Suggestion)', 'Borealis')
  await pick('Model (Auto suggestion)', 'City')
  await fill({ 'Year of Manufacture': '2024', 'Number plate': 'JO77', Color: 'Green' })
  await photograph('Vehicle photo')
  await see('AddVehicle', button(page, 'ADD VEHICLE'))
  await press(page, 'ADD VEHICLE')
  await see('UploadDocumentsVehicle', 'Inspection report')
  await handIn('Insurance', 'Inspection report')
  await press(page, 'NEXT')
  await see('VehicleExtraFields', button(page, 'Fuel'))
})

tour('settings, help and notices', async ({ page, desk, see }) => {
  await signIn(page, await desk.driver('ready'))
  await press(page, 'Menu')
  await see('Home-menu', button(page, 'Settings'))
  await press(page, 'Settings')
  await see('Settings', button(page, 'My Profile'))
  await press(page, 'My Profile')
  await see('PersonalInfo', '1 Harbour Street')
  await press(page, 'EDIT PROFILE')
  await see('EditProfile', page.getByLabel('Last Name'))
  // Two steps lead from the edit form over the profile back to the settings, where the next press
  // is made.
  await goBack(page, 2)
  await press(page, 'Bank A/c Details')
  await see('EditBankAccount', page.getByLabel('Bank Name'))
  await goBack(page)
  await press(page, 'Personal Document')
  await see('ViewEditDocumentsDriver', button(page, 'Download'))
  await goBack(page)
  await press(page, 'Change Password')
  await see('ChangePassword', page.getByLabel('Old Password'))
  await goBack(page)
  await press(page, 'About')
  // The text stands in a frame, which locators of the page itself do not look into.
  await see('CmsPage', page.frameLocator('iframe').getByRole('heading'))
  await goBack(page)
  await press(page, 'Emergency Contacts', '+Add more contacts')
  await page.getByRole('radio', { name: /Kofi/ }).click()
  await see('ContactList', button(page, 'DONE'))
  await press(page, 'DONE')
  await see('EmergencyContacts', page.getByRole('button', { name: /^More/ }))
  await goBack(page, 2)
  await see('Home', onlineButton(page))
  // The states that every list has.
  await desk.do('disturb', { answer: 'HTTP 500', path: 'alert/notification' })
  // The same call is set to fail and is also held. While it hangs, the progress bar can be seen,
  // and after release the failure. RETRY then brings the notices, so the failure has to be used up
  // by the first call.
  const release = await holdCalls(page, 'alert/notification')
  await press(page, 'Menu', 'Notifications')
  await see('Notifications-loading', page.getByRole('progressbar'))
  release()
  await see('Notifications-failed', button(page, 'RETRY'))
  await press(page, 'RETRY')
  await see('Notifications', 'Welcome, Ada')
  await page.getByText('Welcome, Ada', { exact: true }).click()
  await see('NotificationDetails', 'We are glad that you drive with us.')
  await goBack(page, 2)
  await press(page, 'Menu', 'HELP')
  await see('HelpList', 'A payout is missing')
  await press(page, 'A payout is missing')
  await see('HelpDetails', page.getByLabel('Message'))
})

tour('a plan and the wallet', async ({ page, desk, see }) => {
  // Names the entry under which the card is added and later chosen, so both steps must use the
  // same text.
  const CARDS = 'Credit/Debit card'
  const driver = await desk.driver('no plan')
  await desk.do('driver', { driver: String(driver.id), services: '1' })
  // Booked before the sign-in, so the money is there when the plan is taken and the wallet opened.
  await desk.do('wallet', { driver: String(driver.id), amount: '50' })
  await signIn(page, driver)
  await page.getByRole('button', { name: 'There are some issue' }).click()
  await see('Home-issues', button(page, 'Subscribe Now'))
  await press(page, 'Subscribe Now')
  const monthly = page.getByRole('radio', { name: /^Monthly/ })
  await see('SubscribeNow', monthly)
  await monthly.click()
  // The labels are pressed in turn: the plan is taken, the notice closed, and the menu then leads
  // to the plan.
  await press(page, 'SUBSCRIBE NOW', 'OKAY', 'Menu', 'My Subscription')
  await see('MySucscriptionDetail', 'Auto Renew On')
  await goBack(page)
  await openWallet(page)
  await see('WalletList', /^#\d+$/)
  await openForm(page, '25')
  await addCard(page, CARDS)
  await see('AddCard', page.getByLabel(/^card number$/i))
  // Comes after see, which therefore meets the card form before anything has been typed.
  await typeCard(page)
  await choose(page, CARDS)
  await see('TopUpWallet', button(page, 'Delete Card'))
  await press(page, 'DONE')
  await see('TopUpWallet-result', resultSheet(page))
})

tour('earnings and promotions', async ({ page, desk, see }) => {
  await desk.do('configure', { cm_004: 'Y', cm_005: 'Y', cm_006: 'Y' })
  await signIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Earnings')
  await press(page, 'Previous')
  await see('EarningsMain', page.getByRole('img', { name: /^Earnings\. / }))
  await goBack(page)
  await openFromMenu(page, 'Summary')
  await tab(page, 'WEEKLY').click()
  // Turns to the week before, since WEEKLY has been chosen first.
  await press(page, 'Previous')
  await see('SummaryMain', jobRows(page))
  await goBack(page)
  await openFromMenu(page, 'Incentives')
  const program = page.getByRole('button', { name: /^Every day counts/ })
  await see('IncentiveList', program)
  await program.click()
  await see('IncentiveDetailsScreen', page.getByRole('article', { name: 'First job of the day' }))
  await goBack(page, 2)
  await openFromMenu(page, 'Rewards')
  const reward = page.getByRole('button', { name: /^Order Reward/ }).first()
  await see('Rewards', reward)
  await reward.click()
  await see('RewardHistoryDetails', /^RW\d+/)
  await goBack(page)
  await press(page, 'REDEEM NOW')
  await page.getByLabel('Enter Points').fill('75')
  // At USD 0.02 a point, 75 points make 1.50. The same 75 must turn up in the history after
  // REDEEM.
  await see('RedeemPoints', '75 points = USD 1.50')
  await page.getByRole('button', { name: /^Terms/ }).click()
  await see('PromoWebView', page.frameLocator('iframe').locator('body'))
  await goBack(page)
  await press(page, 'REDEEM', 'Redeem History')
  await see('RedeemHistory', /^75 points redeem$/)
  await goBack(page, 2)
  await openFromMenu(page, 'Refer & Earn')
  await see('ReferandEarn', button(page, 'DRIVE101'))
  await press(page, 'Refer History')
  await see('ReferralHistory', page.getByRole('article'))
})

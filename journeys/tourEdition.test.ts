/*
 * Visits screens that depend on the company's settings: the choice of a language, a new phone
 * number, several payment gateways and a trip steered by swipes. The tour signs in step by step,
 * because the language is asked for before the number. It goes online at the end, as a request can
 * be answered from then on.
 */
import { openFromMenu, openNumberForm } from './accountSteps'
import { walkFullEdition } from './fullEdition'
import { expect } from './journey'
import { button, enterNumber, enterPassword, locationNotice } from './steps'
import { popup, shortTrip, swipe } from './taxiSteps'
import { goBack, press, tour } from './tourSteps'
import { choose, gatewayFrame, openForm, openWallet } from './walletSteps'
import { goOnline, onlineButton } from './workSteps'

walkFullEdition()

tour('what only some companies have', async ({ page, desk, see }) => {
  const driver = await desk.driver('ready')
  // With charges a question would come before each payment.
  await desk.do('configure', { cm_018: 'N' })
  await page.goto('/')
  await locationNotice(page).getByRole('button', { name: 'OKAY' }).click()
  await see('ChangeLanguage', page.getByRole('radio', { name: 'English', checked: true }))
  // On a phone in a language from right to left, English needs a restart.
  const restart = page.getByRole('dialog', { name: 'Change Language' })
  // Playwright runs this when the dialog gets in the way of a later step. Where no restart is
  // asked for it does not run, so one tour serves phones of both kinds.
  await page.addLocatorHandler(restart, async dialog => {
    // Until the new page has loaded, the old one still shows, and a press there is lost.
    const isAnew = page.waitForEvent('load')
    await dialog.getByRole('button').click()
    await isAnew
  })
  await press(page, 'DONE')
  await enterNumber(page, driver)
  await enterPassword(page, driver.password)
  await onlineButton(page).waitFor()

  await openFromMenu(page, 'Settings', 'My Profile', 'EDIT PROFILE')
  await openNumberForm(page)
  await see('UpdatePhoneNumber', page.getByLabel('New Mobile Number'))
  // Four screens were opened on top of the home screen: settings, profile, edit form and number
  // form.
  await goBack(page, 4)

  await openWallet(page)
  await openForm(page, '12')
  await see('TopUpWallet-gateways', page.getByRole('group', { name: 'Paystack card' }))
  await choose(page, 'FAC 3-D Secure')
  await press(page, 'DONE')
  await see('AddCard-full', page.getByLabel('Card Holder Name'))
  await goBack(page)
  await choose(page, 'PayGate')
  await press(page, 'DONE')
  await see('PaymentWebViewPayGate', gatewayFrame(page).getByRole('button', { name: 'Paid' }))
  // Leaves the gateway without paying: Yes confirms this and OKAY closes the notice that follows.
  await press(page, 'Back', 'Yes', 'OKAY')
  await goBack(page)

  await goOnline(page)
  // The tour goes online without startWork, so it needs the same wait as untilLinked. A request
  // sent earlier might not reach the phone.
  await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
  await desk.do('request', { ...shortTrip, rider: 'Rosa', payment: 'cash and wallet' })
  await see('NewRequestScreen-currencies', popup(page))
  await press(page, 'ACCEPT')
  // The buttons are swiped in this setting, so swipe takes the place of arrive and setOut, which
  // click.
  await swipe(page, 'SWIPE TO ARRIVED')
  await swipe(page, 'SWIPE TO PICK UP')
  await see('OnTrip-swipe', button(page, 'SWIPE TO COMPLETE'))
})

/*
 * Signs drivers in through the browser: with a password, with a new one after a code, and with
 * codes alone, and checks the limits on wrong passwords and repeated codes. The desk supplies a
 * driver in the state that a journey needs and knows the code sent to him. What changes the phone,
 * its clock or the build is set up before the page opens, because the application has to start
 * with it.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { installClock } from './phoneClock'
import {
  button,
  choosePassword,
  enterCode,
  enterNumber,
  enterPassword,
  expectTold,
  home,
  openFirstTime,
  signIn,
  useIPhone,
} from './steps'

journey('the password leads the driver to his home, also after a reload', async ({ page, desk }) => {
  await signIn(page, await desk.driver('ready'))
  await page.reload()
  await expect(home(page)).toBeVisible()
})

journey(
  'on an iPhone the driver signs in as on one, and the platform hears of it',
  async ({ page, desk }) => {
    await useIPhone(page)
    const driver = await desk.driver('ready')
    // The wait begins before anything is pressed, and is read at the end, when the home shows that
    // the login went through.
    const sent = page.waitForRequest('**/auth/login*')
    await page.goto('/')
    // The notice on positions in the background is for Android phones: nobody has to answer it first.
    await enterNumber(page, driver)
    await enterPassword(page, driver.password)
    await expect(home(page)).toBeVisible()
    expect((await sent).postDataJSON()).toMatchObject({ device_type: 'I' })
  },
)

journey('a forgotten password is replaced after a code', async ({ page, desk }) => {
  const driver = await desk.driver('ready')
  await openFirstTime(page)
  await enterNumber(page, driver)
  await button(page, 'FORGOT PASSWORD').click()
  await button(page, 'CONTINUE').click()
  await expect(button(page, 'VERIFY')).toBeVisible()
  // The phone ends the page while the driver looks for the code in his messages.
  await page.reload()
  // No new code is asked for after the reload: the page must come back to the step where this one
  // is entered.
  await enterCode(page, await desk.codeOf(driver))
  await choosePassword(page, 'better#5678')
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('better#5678')

  // The old password has to fail, which shows that the new one has replaced it.
  await enterPassword(page, driver.password)
  await expectTold(page, 'Invalid credentials!')
  await enterPassword(page, 'better#5678')
  await expect(home(page)).toBeVisible()
})

journey('a driver without a password proves his number and chooses one', async ({ page, desk, deskPage }) => {
  const driver = await desk.driver('no password yet')
  await openFirstTime(page)
  await enterNumber(page, driver)
  const drivers = deskPage.getByRole('region', { name: 'Drivers' })
  const row = drivers.getByRole('row', { name: driver.phone_number })
  // The row also holds the phone number, so the cell is found by its form of exactly four digits.
  const sent = row.getByRole('cell', { name: /^\d{4}$/ })
  await enterCode(page, await sent.innerText())
  await choosePassword(page, 'first#1234')
  await expect(page.getByLabel('Password', { exact: true })).toHaveValue('first#1234')
  await button(page, 'CONTINUE').click()
  await expect(home(page)).toBeVisible()
})

journey('too many wrong passwords block the number for five minutes', async ({ page, desk }) => {
  const clock = await installClock(page)
  const driver = await desk.driver('ready')
  // Takes any time from 01:00 to 05:59, as some seconds may have passed since the block began, but
  // not one below a minute.
  const blocked = /maximum attempts please try after 0[1-5]:\d\d/
  await openFirstTime(page)
  await enterNumber(page, driver)
  for (const attempt of [1, 2, 3, 4, 5]) {
    await enterPassword(page, `wrong#${attempt}`)
    await expectTold(page, 'Invalid credentials!')
  }
  // The sixth attempt has the right password and is turned away all the same: the block is on the
  // number.
  await enterPassword(page, driver.password)
  await expectTold(page, blocked)

  // The screen still has his number after the reload, which is still blocked.
  await page.reload()
  await enterPassword(page, driver.password)
  await expectTold(page, blocked)
  await clock.pass(300)
  await enterPassword(page, driver.password)
  await expect(home(page)).toBeVisible()
})

/** Changes the build into one for an edition whose drivers have no passwords. */
const useCodesOnly = (page: Page) =>
  page.route('**/assets/*.js', async route => {
    // The real script is fetched and changed on its way to the page. In it `!1` stands for false
    // and `!0` for true. A script without this text passes unchanged, so if the build wrote the
    // setting in another form, the password would still be asked for.
    const response = await route.fetch()
    const script = await response.text()
    await route.fulfill({ response, body: script.replace('loginWithOTPOnly:!1', 'loginWithOTPOnly:!0') })
  })

journey('a code leads to the home, and is sent again only a few times', async ({ page, desk }) => {
  const clock = await installClock(page)
  const driver = await desk.driver('ready')
  // Two repeats are allowed, so the button counts RESEND(2), RESEND(1) and then gives way to a
  // waiting time.
  await desk.do('configure', { csc_022: '2' })
  await useCodesOnly(page)
  await openFirstTime(page)
  await enterNumber(page, driver)
  const countdown = page.getByText(/Resend code in 00:\d\d/)
  for (const left of [2, 1]) {
    await expect(countdown).toBeVisible()
    await clock.pass(45)
    // Begun before the press, so that a quick answer is not missed.
    const isSent = page.waitForResponse('**/send_otp*')
    await button(page, `RESEND(${left})`).click()
    await isSent
  }
  await expect(page.getByText('maximum resend attempts please try after 00:')).toBeVisible()
  await expect(page.getByRole('button', { name: 'RESEND' })).toBeHidden()
  // After a minute the count starts again at 2.
  await clock.pass(60)
  await expect(button(page, 'RESEND(2)')).toBeVisible()

  const code = await desk.codeOf(driver)
  // If the real code happens to be 0000, 1111 is entered, so that this attempt is wrong in any
  // case.
  await enterCode(page, code === '0000' ? '1111' : '0000')
  await expectTold(page, 'You entered an invalid otp')
  await enterCode(page, code)
  await expect(home(page)).toBeVisible()
})

/*
 * Takes secrets through the application and then searches for them where they must not be. The
 * first journey signs a driver up and looks through the phone's output, the logs it sends and its
 * storage. The second sends private data and compares the bodies of the calls with their addresses
 * and the logs. Each search also looks for something that has to be there, since an empty record
 * would pass otherwise.
 */
import { openFromMenu } from './accountSteps'
import { expect, journey } from './journey'
import { decoded, overhear, readStorage } from './overhear'
import { installClock } from './phoneClock'
import { pickPhoto } from './photoSteps'
import { openSignedIn } from './signedIn'
import { button, choosePassword, enterCode, enterNumber, expectTold, home, openFirstTime } from './steps'

const PASSWORD = 'quokka4711!'
const ACCOUNT = '90071992'
/** Short enough for an address in Latin letters, but not in these. */
const COMPLAINT = 'Где моя выплата? '.repeat(30)

journey('no password, code, token or key is logged, posted or stored', async ({ page, desk }) => {
  const clock = await installClock(page)
  // Listening starts before the application opens, so the output of its first start is included.
  const heard = overhear(page)
  const driver = await desk.driver('no password yet')
  await openFirstTime(page)
  await enterNumber(page, driver)
  await expect(button(page, 'VERIFY')).toBeVisible()
  const code = await desk.codeOf(driver)
  await enterCode(page, code)
  await choosePassword(page, PASSWORD)
  // A call that takes too long makes the application send an error report.
  await desk.do('disturb', { answer: 'no answer', path: 'driver/detail' })
  await button(page, 'CONTINUE').click()
  const called = async () => JSON.stringify(await desk.log())
  await expect.poll(called).toContain('/api/v3/driver/detail/')
  // Lets the disturbed call run into its timeout, which brings about the error report that is
  // searched below.
  await clock.pass(60, /driver\/detail/)
  await expect(home(page)).toBeVisible()
  // The phone sends its log once a minute.
  await clock.pass(60)
  const written = async () =>
    JSON.stringify((await desk.log()).filter(({ kind }) => kind === 'log' || kind === 'report'))
  await expect.poll(written).toContain('Timeout in Api')
  await expect.poll(written).toContain('/api/v3/driver/detail/')

  const platform = await called()
  // If a pattern finds nothing, the secret becomes an empty text, and the check in the loop below
  // fails instead of passing unnoticed.
  const [, token = ''] = /"type":"Bearer","token":"([^"]+)"/.exec(platform) ?? []
  const [, apiKey = ''] = /"company_uuid":"([^"]+)"/.exec(platform) ?? []
  const everything = decoded(heard.join('\n') + (await written())) + (await readStorage(page))
  // These two have to turn up, which proves that both the records and the storage were really
  // read.
  for (const known of [driver.phone_number, 'sealed-storage']) expect(everything).toContain(known)
  for (const secret of [PASSWORD, token, apiKey, code]) {
    expect(secret).not.toBe('')
    // The platform must have seen the secret. Otherwise its absence elsewhere would say nothing.
    expect(platform).toContain(secret)
    // Counts a secret only if it stands alone: a code 1234 within the number 512345 is a
    // coincidence, not a leak.
    expect(everything).not.toMatch(new RegExp(`(?<!\\w)${secret}(?!\\w)`))
  }
})

journey(
  'the bank account, the address of a document and a long complaint are sent, but stand in no address and no log',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    await openSignedIn(page, await desk.driver('ready'))
    await openFromMenu(page, 'Settings', 'Bank A/c Details')
    await page.getByLabel('Account Number').fill(ACCOUNT)
    await button(page, 'SAVE').click()
    await expectTold(page, 'Bank details updated')
    await button(page, 'Personal Document').click()
    await pickPhoto(page, button(page, 'EDIT'))
    await button(page, 'SUBMIT').click()
    await expectTold(page, 'Documents successfully uploaded.')
    await button(page, 'Back').click()
    await button(page, 'Back').click()
    await openFromMenu(page, 'HELP', 'A payout is missing')
    await page.getByLabel('Message').fill(COMPLAINT)
    await button(page, 'SUBMIT').click()
    await expectTold(page, 'Issue submitted successfully')
    await clock.pass(60)
    const logged = async () =>
      JSON.stringify((await desk.log()).filter(({ kind }) => kind === 'log' || kind === 'report'))
    // Waits until the log has told of all three calls. Without that, the last check could look at
    // a log that has not arrived yet.
    for (const path of ['driver/account', 'base/documents', 'alert/issue'])
      await expect.poll(logged).toContain(path)

    // Object() turns missing details into an empty object, so that reading a body or a query from
    // them does not throw.
    const calls = (await desk.log())
      .filter(({ kind }) => kind === 'request')
      .map(({ details }) => Object(details))
    const bodies = JSON.stringify(calls.map(({ body }) => body))
    const addresses = JSON.stringify(calls.map(({ query }) => query))
    for (const secret of [ACCOUNT, 'document_1.jpg', COMPLAINT]) {
      expect(bodies).toContain(secret)
      expect(addresses).not.toContain(secret)
    }
    for (const secret of [ACCOUNT, 'document_1.jpg']) expect(await logged()).not.toContain(secret)
  },
)

import { expect, journey } from './journey'
import { decoded, overhear, readStorage } from './overhear'
import { installClock } from './phoneClock'
import { button, choosePassword, enterCode, enterNumber, home, openFirstTime } from './steps'

const PASSWORD = 'quokka4711!'

journey('no password, code, token or key is logged, posted or stored', async ({ page, desk }) => {
  const clock = await installClock(page)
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
  await clock.pass(60, /driver\/detail/)
  await expect(home(page)).toBeVisible()
  // The phone sends its log once a minute.
  await clock.pass(60)
  const written = async () =>
    JSON.stringify((await desk.log()).filter(({ kind }) => kind === 'log' || kind === 'report'))
  await expect.poll(written).toContain('Timeout in Api')
  await expect.poll(written).toContain('/api/v3/driver/detail/')

  const platform = await called()
  const [, token = ''] = /"type":"Bearer","token":"([^"]+)"/.exec(platform) ?? []
  const [, apiKey = ''] = /"company_uuid":"([^"]+)"/.exec(platform) ?? []
  const everything = decoded(heard.join('\n') + (await written())) + (await readStorage(page))
  for (const known of [driver.phone_number, 'sealed-storage']) expect(everything).toContain(known)
  for (const secret of [PASSWORD, token, apiKey, code]) {
    expect(secret).not.toBe('')
    expect(platform).toContain(secret)
    expect(everything).not.toMatch(new RegExp(`(?<!\\w)${secret}(?!\\w)`))
  }
})

/*
 * Follows amounts of money from screen to screen and checks that they agree. The first journey
 * compares the total of a week with its chart and its jobs, while single replies are held back or
 * dropped. The second works one trip and then looks at the target it reaches, at points and their
 * way into the wallet, and at the shared code. Sums are compared in whole cents, which keeps
 * rounding out of them.
 */
import type { Page } from 'playwright'
import { openFromMenu } from './accountSteps'
import { chooseService, figures, jobRows } from './earningsSteps'
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button, expectTold } from './steps'
import { accept, arrive, complete, setOut, shortTrip, startWork } from './taxiSteps'

const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const back = (page: Page) => button(page, 'Back').click()
/**
 * Matches a range such as '10 Jun - 11 Jun 2024'.
 */
const range = (page: Page) => page.getByText(/^\d\d \w+ - \d\d \w+ \d{4}$/)
/**
 * The amount is found by its place before the range. Reading its text fails if more than one
 * element stands there.
 */
const amount = (page: Page) => range(page).locator('xpath=preceding-sibling::*')
const chart = (page: Page) => page.getByRole('img', { name: /^Earnings\. / })

/** The sum of all amounts in a text. */
const centsIn = (text: string | null) =>
  (text?.match(/USD [\d,]+\.\d\d/g) ?? []).reduce((sum, each) => sum + Number(each.replace(/\D/g, '')), 0)

journey(
  'the earnings of earlier and later periods agree with the weekly summary, though replies are slow or lost',
  async ({ page, desk }) => {
    await openSignedIn(page, await desk.driver('ready'))
    // The first request for this part of the application is lost, and the chart has to appear all
    // the same.
    await page.route(/TopTabs/, route => route.abort(), { times: 1 })
    await openFromMenu(page, 'Earnings')
    await expect(chart(page)).toBeVisible()
    await expect(amount(page)).toHaveText(/^USD/)
    // Nothing comes after the latest period, so there is no way forward from it.
    await expect(button(page, 'Next')).toBeHidden()
    const [latestRange, latestAmount] = [await range(page).innerText(), await amount(page).innerText()]

    const totals = /\/driver\/earning\?/
    // The promise resolves when the request is caught, with a function that lets it go on. Until
    // that is called, the reply for the earlier period stays out. The route has to be set before
    // the click that causes the request.
    const held = new Promise<() => Promise<void>>(resolve => {
      page.route(totals, route => resolve(() => route.continue()), { times: 1 })
    })
    await button(page, 'Previous').click()
    const release = await held
    await expect(amount(page)).toHaveText('–')
    await button(page, 'Next').click()
    await expect(amount(page)).toHaveText(latestAmount)
    // The wait starts before the release, or a quick reply could be missed.
    const late = page.waitForResponse(totals)
    await release()
    await (await late).finished()
    // The reply has arrived, but the page may not have drawn it yet. Without this frame the next
    // two checks could pass on the old screen, before a late reply had a chance to overwrite the
    // latest period.
    await page.evaluate(() => new Promise(requestAnimationFrame))
    await expect(range(page)).toHaveText(latestRange)
    await expect(amount(page)).toHaveText(latestAmount)

    await page.route(totals, route => route.abort(), { times: 1 })
    await button(page, 'Previous').click()
    await expect(button(page, 'RETRY')).toBeVisible()
    // After a lost reply no amount, chart or figure of another period may stay on the screen.
    await expect(page.getByText(/USD/).or(chart(page)).or(figures(page))).toHaveCount(0)
    await button(page, 'RETRY').click()
    await expect(amount(page)).toHaveText(/^USD/)
    const week = await amount(page).innerText()
    // The label of the chart names an amount for each bar. 'USD 1,234.50' counts as 123450, and
    // the bars must add up to the week exactly.
    expect(centsIn(await chart(page).getAttribute('aria-label'))).toBe(centsIn(week))
    await tab(page, 'YEARLY').click()
    await expect(page.getByRole('img', { name: /^Earnings\. Jan: / })).toBeVisible()
    await back(page)

    await openFromMenu(page, 'Summary')
    await tab(page, 'WEEKLY').click()
    await button(page, 'Previous').click()
    await expect(amount(page)).toHaveText(week)
    // Each round adds the rows that are there now and then scrolls to the last one, until the sum
    // is reached. The set counts a row once however often it is read, so the texts of the jobs
    // must differ from each other.
    const seen = new Set<string>()
    await expect
      .poll(async () => {
        for (const row of await jobRows(page).allTextContents()) seen.add(row)
        await jobRows(page).last().scrollIntoViewIfNeeded()
        return centsIn([...seen].join())
      })
      .toBe(centsIn(week))

    for (const service of ['food', 'parcel', 'taxi'] as const) {
      await chooseService(page, service)
      const row = jobRows(page)
        .filter({ hasText: service === 'food' ? 'Delivered' : 'Completed' })
        .first()
      const fare = await row.getByText(/^USD/).innerText()
      await row.click()
      // The tab has to go first, or the fare could still be found in the list that was just left.
      await expect(tab(page, 'WEEKLY')).toBeHidden()
      await expect(page.getByText(fare).filter({ visible: true }).first()).toBeVisible()
      await back(page)
    }
  },
)

journey(
  'a trip reaches a target and brings points, which are redeemed; the code is shared',
  async ({ page, desk }) => {
    // This has to be in place before the application loads. The shared text goes into
    // `sessionStorage`, where the test can read it later.
    await page.addInitScript(() => {
      navigator.share = async shared => void sessionStorage.setItem('shared', shared?.text ?? '')
    })
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    await desk.do('configure', { cm_004: 'Y', cm_005: 'Y', cm_006: 'Y' })
    await startWork(page, desk)
    const target = page.getByRole('article', { name: 'First job of the day' })
    async function openProgram() {
      await openFromMenu(page, 'Incentives')
      await page.getByRole('button', { name: /^Every day counts/ }).click()
    }
    await openProgram()
    await expect(target).toContainText('Completed0 / 1')
    // Two other targets are achieved already, so the trip must raise the number to three.
    await expect(target.getByLabel('Achieved')).toHaveCount(2)
    await back(page)
    // The first step back has to be over before the second, or both could hit the same screen. The
    // same wait stands between the other pairs below.
    await expect(target).toBeHidden()
    await back(page)

    await desk.do('request', shortTrip)
    await accept(page)
    await arrive(page)
    await setOut(page)
    await complete(page)
    await button(page, 'RATE RIDER').click()

    await openProgram()
    await expect(target).toContainText('Completed1 / 1')
    await expect(target.getByLabel('Achieved')).toHaveCount(3)
    await back(page)
    await tab(page, 'Achieved').click()
    // The day has two digits here, such as '05', to match the text on the card.
    const today = new Date().toLocaleDateString('en', { day: '2-digit' })
    await expect(page.getByRole('article').first()).toContainText(
      new RegExp(`Achieved On : ${today} .*First job of the day`),
    )
    await back(page)

    await openFromMenu(page, 'Rewards')
    const points = async () =>
      Number(await page.getByRole('group', { name: 'Total Points' }).getByText(/^\d+$/).innerText())
    const before = await points()
    await page
      .getByRole('button', { name: /^Order Reward/ })
      .first()
      .click()
    await expect(page.getByText('RW5001')).toBeVisible()
    await button(page, 'View Trip Details').click()
    await expect(page.getByRole('heading', { name: 'RECEIPT' })).toBeVisible()
    await back(page)
    await expect(page.getByRole('heading', { name: 'RECEIPT' })).toBeHidden()
    await back(page)
    await button(page, 'REDEEM NOW').click()
    await page.getByLabel('Enter Points').fill('75')
    // A point is worth USD 0.02, so 75 points make 1.50. The wallet of the desk shows the same sum
    // as the number 1.5.
    await expect(page.getByText('75 points = USD 1.50')).toBeVisible()
    await button(page, 'REDEEM').click()
    await expectTold(page, 'Successfully 75 points redeemed.')
    // The new total may come a little after the message, so it is read until it fits.
    await expect.poll(points).toBe(before - 75)
    expect(JSON.stringify(await desk.panel('Wallets'))).toContain('75 points redeemed: 1.5')
    await button(page, 'Redeem History').click()
    await expect(page.getByText('75 points redeem', { exact: true })).toBeVisible()
    await back(page)
    await expect(page.getByRole('heading', { name: 'Redeem History' })).toBeHidden()
    await back(page)

    await openFromMenu(page, 'Refer & Earn')
    await button(page, 'DRIVE101').click()
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('DRIVE101')
    await button(page, 'INVITE FRIENDS').press('Enter')
    // A dot matches no line break, so the code must stand in the first paragraph and the link
    // after one empty line.
    await expect
      .poll(() => page.evaluate(() => sessionStorage.getItem('shared')))
      .toMatch(/Use this code DRIVE101 to signup.*\n\nGoogle Play : .*details\?id=\w/)
    await button(page, 'Refer History').click()
    await expect(page.getByRole('article')).toHaveCount(12)
  },
)

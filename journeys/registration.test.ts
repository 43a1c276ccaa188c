/*
 * Leads a newcomer through the whole registration on the screens, with reloads, lost photos,
 * failed calls and lost replies on the way, and compares what the desk has at the end with what
 * was entered. One journey fills in everything, one skips all it can, and one loses the first
 * reply to each call; another checks the signatures that the photo store demands. The helpers
 * above them wait for a visible sign before they act, since a step that starts too early would
 * meet the previous screen. The steps build on each other: a number must be proved by the newest
 * code before the later screens open, and a newcomer must be let in before he can sign in.
 */
import { AwsClient } from 'aws4fetch'
import type { Locator, Page } from 'playwright'
import { readBuildSettings } from '../scripts/buildSettings'
import { type Desk, expect, journey, PATIENCE } from './journey'
import { loseReply } from './lostReply'
import { cameraPhoto, expectUpright, losePhoto, pickPhoto } from './photoSteps'
import {
  button,
  dismissToast,
  enterCode,
  enterNumber,
  enterPassword,
  expectTold,
  openFirstTime,
} from './steps'
import { offlineButton, onlineButton } from './workSteps'

const PHONE = '2025550177'
const PASSWORD = 'drive#5678'

/**
 * Without `exact`, Playwright also accepts a name that merely contains the label, in any case of
 * letters.
 */
const field = (page: Page, label: string) => page.getByRole('textbox', { name: label, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
const documentButton = (page: Page, name: string) =>
  page.getByRole('group', { name }).getByRole('button').last()

async function fill(page: Page, texts: Record<string, string>): Promise<void> {
  // While a dialog closes, it still takes all keys.
  await expect(page.getByRole('dialog')).toBeHidden()
  for (const [label, text] of Object.entries(texts)) await field(page, label).fill(text)
}

async function choose(page: Page, label: string, entry: string): Promise<void> {
  await button(page, label).first().click()
  await button(page, entry).click()
}

async function pickDocument(page: Page, name: string): Promise<void> {
  // `pickPhoto` returns once the picker has closed, which does not mean that the photo has
  // arrived. The text EDIT is the sign of that.
  await pickPhoto(page, documentButton(page, name))
  await expect(documentButton(page, name)).toHaveText('EDIT')
}

/** Reloads the page on a step of the registration, which must be open again afterwards. */
async function reloadAt(page: Page, title: string): Promise<void> {
  // The step must be open before the reload, or the reload would test the screen before it.
  await expect(heading(page, title)).toBeVisible()
  await page.reload()
  await expect(heading(page, title)).toBeVisible()
}

/**
 * Goes on with the registration from the landing screen. The newcomer has to prove the number again, because somebody
 * else may hold the phone by now.
 */
async function resumeAt(page: Page, desk: Desk, title: string): Promise<void> {
  // The name was typed as ' Jo ' with blanks around it, so 'Jo Reed' also shows that they were
  // removed.
  await expect(page.getByRole('dialog', { name: 'Pending Registration' })).toContainText('Jo Reed')
  await button(page, 'Yes').click()
  await enterLastCode(page, desk)
  await expect(heading(page, title)).toBeVisible()
}

/**
 * The photo is held in the page itself as a data address. It counts as chosen once such an image
 * is in the button.
 */
const photoIn = (page: Page, name: string) => button(page, name).locator('img[src^="data:"]')

async function giveDetails(page: Page, phone: string): Promise<void> {
  await fill(page, {
    'First name': ' Jo ',
    'Last name': 'Reed',
    Email: 'jo@example.com',
    'Mobile Number': phone,
    'Home Address': '7 Dove Street',
    'Set Password': PASSWORD,
  })
}

async function pickProfilePhoto(page: Page, photo?: Buffer): Promise<void> {
  await pickPhoto(page, button(page, 'Profile photo'), photo)
  await expect(photoIn(page, 'Profile photo')).toBeAttached()
}

/** All codes that were sent, the newest last. */
const codesOf = async (desk: Desk) =>
  [...JSON.stringify(await desk.log()).matchAll(/(\d{4}) is your code/g)].map(([, sent = '']) => sent)

async function enterLastCode(page: Page, desk: Desk): Promise<void> {
  // The wait comes first because the newest code in the log would otherwise still be that of an
  // earlier request, or none at all.
  await expect(page.getByText('Enter the 4-digit code sent to you at')).toBeVisible()
  await enterCode(page, (await codesOf(desk)).at(-1) ?? '')
}

async function proveNumber(page: Page, desk: Desk): Promise<void> {
  // The reload in between shows that the request for a code outlives it and that the code sent
  // before it still works.
  await button(page, 'REGISTER').click()
  const request = page.getByText('Enter the 4-digit code sent to you at')
  await expect(request).toBeVisible()
  // The driver looks for the code in his messages.
  await page.reload()
  await expect(request).toBeVisible()
  await enterLastCode(page, desk)
}

/** Presses until the next thing shows, as a newcomer does who reads that something went wrong. */
async function insist(page: Page, name: string, next: Locator): Promise<void> {
  await expect(async () => {
    // An earlier press may have worked after its own wait ran out. Pressing again would then hit a
    // button that is gone or repeat a finished step.
    if (await next.isVisible()) return
    await dismissToast(page)
    // The short limits end one attempt after some seconds, so that `toPass` can try again within
    // PATIENCE. With no limit here a single missing button could use up the whole time.
    await button(page, name).click({ timeout: 5000 })
    await expect(next).toBeVisible({ timeout: 5000 })
  }).toPass({ timeout: PATIENCE })
}

/** Lets the page send only so many bytes a second. The function that this gives ends it. */
async function slowDown(page: Page, uploadThroughput: number): Promise<() => Promise<void>> {
  // This speaks the DevTools protocol, so it needs a Chromium browser. The limit lasts as long as
  // the session, which is why detaching is enough to lift it; -1 leaves downloads unlimited.
  const line = await page.context().newCDPSession(page)
  const rest = { offline: false, latency: 0, downloadThroughput: -1 }
  await line.send('Network.emulateNetworkConditions', { ...rest, uploadThroughput })
  return () => line.detach()
}

journey(
  'a newcomer registers despite reloads and failures, is let in, and goes online',
  async ({ page, otherPage, desk, phone }) => {
    await desk.do('configure', { asks_much: 'Y', cm_005: 'Y', cm_010: 'Y', cm_011: 'Y' })
    await openFirstTime(page)
    await button(page, 'REGISTER').click()
    // The number of a driver who exists already is given on purpose. The platform must refuse it
    // below, and the form must keep the rest, since only the number is then filled in anew.
    await giveDetails(page, (await desk.driver('ready')).phone_number)
    await page.getByRole('radio', { name: 'Female' }).click()
    await choose(page, 'Select Operational Area', 'Harbour')
    await page.getByRole('switch').click()
    await choose(page, 'Select Operator', 'Nora Quinn')
    // No `comeBack` is passed, so the form has to show by itself after a reload and even after the
    // browser has ended.
    await losePhoto(page, button(page, 'Profile photo'))
    // This photo has 4000 × 3000 pixels and lies on its side. The stored copy is examined near the
    // end of the journey.
    await pickProfilePhoto(page, await cameraPhoto())
    await reloadAt(page, 'Create Profile')
    await expect(photoIn(page, 'Profile photo')).toBeAttached()
    await button(page, 'REGISTER').click()
    await expectTold(page, /already/)
    await fill(page, { 'Mobile Number': PHONE })
    // At 5000 bytes a second a photo of 100,000 bytes takes 20 seconds, long enough to see the
    // progress and to cancel. The pattern below accepts 1 to 99 %, so neither the start nor the
    // end satisfies it.
    const speedUp = await slowDown(page, 5000)
    await proveNumber(page, desk)
    await expect(page.getByText(/^Sending the photo: [1-9]\d? %$/)).toBeVisible()
    await button(page, 'CANCEL').click()
    await speedUp()
    // The newcomer has proved his number already.
    await button(page, 'REGISTER').click()

    await expect(heading(page, 'Bank A/c Details')).toBeVisible()
    await fill(page, { 'Bank Name': 'Town Bank', 'Account Holder Name': 'Jo Reed', 'Account Number': '4711' })
    await reloadAt(page, 'Bank A/c Details')
    // The same step fails in two ways. After a 503 the newcomer gets back to it and presses again;
    // after a 401 he has to prove his number once more. The bank account in the dossier below
    // shows that the entries survived both.
    await desk.do('disturb', { path: 'driver/account', answer: 'HTTP 503' })
    await button(page, 'NEXT').click()
    await page.getByRole('dialog', { name: 'Service Not Available' }).getByRole('button').click()
    await page.getByRole('button', { name: 'Tap to open it again' }).click()
    await expect(heading(page, 'Bank A/c Details')).toBeVisible()
    // The platform does not know the newcomer's token any more.
    await desk.do('disturb', { path: 'driver/account', answer: 'HTTP 401' })
    await button(page, 'NEXT').click()
    await enterLastCode(page, desk)

    await expect(documentButton(page, 'Driving licence')).toBeVisible()
    // The list of documents fails while the page loads. NEXT then has to fetch it, as there is
    // nothing yet to send.
    await desk.do('disturb', { path: 'documents_type', message: 'No list now' })
    await reloadAt(page, 'Personal Document')
    await expectTold(page, 'No list now')
    await button(page, 'NEXT').click()
    await pickDocument(page, 'Driving licence')
    await losePhoto(page, documentButton(page, 'Identity card'))
    await pickDocument(page, 'Identity card')
    // This disturbs the upload of the second document, the identity card. A second press of NEXT
    // must carry the step through without the photos being chosen again.
    await desk.do('disturb', { path: 'document_2', answer: 'HTTP 503' })
    await button(page, 'NEXT').click()
    await expectTold(page, 'Something went wrong')
    await button(page, 'NEXT').click()

    await expect(field(page, 'Licence number')).toBeVisible()
    await fill(page, { 'Licence number': 'L-123' })
    await button(page, 'Licence expires').first().click()
    await page.getByRole('dialog').getByLabel('Licence expires').fill('2031-05-17')
    await button(page, 'CONFIRM').click()
    await button(page, 'Languages').first().click()
    for (const name of ['Arabic', 'English']) await page.getByRole('checkbox', { name }).click()
    // The list and the screen beneath both have a DONE button. The last one closes the list, and
    // the press after the reload finishes the step.
    await button(page, 'DONE').last().click()
    await reloadAt(page, 'Other Details')
    // Arabic was ticked first, yet the button names English first, while the dossier lists Arabic
    // first. The two places have their own order, so neither text can be derived from the other.
    await expect(button(page, 'Languages, English,Arabic')).toBeVisible()
    await button(page, 'DONE').click()

    await expect(heading(page, 'Add Vehicle')).toBeVisible()
    await button(page, 'OKAY').click()
    await choose(page, 'Brand (Auto Suggestion)', 'Borealis')
    await choose(page, 'Model (Auto suggestion)', 'City')
    // The dossier expects 'JO77' and 'Green': the hyphen, the exclamation mark and the blank at
    // the end must not reach the desk.
    await fill(page, { 'Year of Manufacture': '2024', 'Number plate': 'JO-77!', Color: 'Green ' })
    await pickPhoto(page, button(page, 'Vehicle photo'))
    await expect(photoIn(page, 'Vehicle photo')).toBeAttached()
    await reloadAt(page, 'Add Vehicle')
    await button(page, 'OKAY').click()
    await button(page, 'ADD VEHICLE').click()

    await expect(heading(page, 'Vehicle Documents')).toBeVisible()
    // Clearing the session storage makes the reload behave like a new tab. The application then
    // starts at the landing screen and has to offer the pending registration.
    await page.evaluate(() => sessionStorage.clear())
    await page.reload()
    await resumeAt(page, desk, 'Vehicle Documents')
    await pickDocument(page, 'Insurance')
    await pickDocument(page, 'Inspection report')
    await button(page, 'NEXT').click()

    await expect(heading(page, 'Other Details')).toBeVisible()
    await button(page, 'Fuel').first().click()
    await page.getByRole('radio', { name: 'Electric' }).click()
    await button(page, 'DONE').last().click()
    await expect(button(page, 'Fuel, Electric')).toBeVisible()
    await button(page, 'DONE').click()
    const thanks = 'Thank you for registering with Sample Driver.'
    await expect(page.getByText(thanks)).toBeVisible()
    await button(page, 'OKAY').click()

    // On another phone nothing is left to do, and what the newcomer enters there replaces nothing.
    await openFirstTime(otherPage)
    await button(otherPage, 'REGISTER').click()
    // The same person enters the same number on a second phone. The code is still asked for, but
    // after it the thanks show at once, without any of the steps between.
    await giveDetails(otherPage, PHONE)
    await choose(otherPage, 'Select Operational Area', 'Harbour')
    await pickProfilePhoto(otherPage)
    await button(otherPage, 'REGISTER').click()
    await enterLastCode(otherPage, desk)
    await expect(otherPage.getByText(thanks)).toBeVisible()

    const rows = (await desk.panel('Newcomers'))?.filter(([driver]) => driver === '10 Jo Reed') ?? []
    const dossier = Object.fromEntries(rows.map(([, what, given]) => [what, given]))
    // For the profile and vehicle photos only the beginning of the path is checked, as the rest is
    // not fixed; the documents are checked by their full path.
    const link = (key: string) => ({ text: 'Open the photo', href: expect.stringContaining(`/900/${key}`) })
    // `toEqual` compares the whole dossier, so a row too many fails as well as a missing one.
    expect(dossier).toEqual({
      Details: 'jo@example.com, 7 Dove Street, F, 801',
      Photo: link('profile/driver/'),
      'Bank account': 'Town Bank, Jo Reed, 4711',
      'Driving licence': link('document/driver/10/document_1.jpg'),
      'Identity card': link('document/driver/10/document_2.jpg'),
      'Licence number': 'L-123',
      'Licence expires': 'Sat May 17 2031',
      Languages: 'Arabic, English',
      Vehicle: 'JO77, Borealis, City, 2024, Green',
      'Vehicle photo': link('profile/vehicle/'),
      Insurance: link('document/vehicle/510/document_3.jpg'),
      'Inspection report': link('document/vehicle/510/document_4.jpg'),
      Fuel: 'Electric',
    })

    const stored = await (await phone.request.get(dossier.Photo.href)).body()
    // The second phone sent the small photo of 320 × 240, whose ratio is 1.33. The check wants
    // 0.75, the upright form of 3000 × 4000, so it also proves that the first phone's photo was
    // kept.
    await expectUpright(stored)

    // Signing in comes after this step, in which the desk lets the newcomer in.
    await desk.do('let-in')
    await enterNumber(page, { ...(await desk.driver('ready')), phone_number: PHONE })
    await enterPassword(page, PASSWORD)
    await onlineButton(page).click()
    await expect(offlineButton(page)).toBeVisible()
  },
)

journey(
  'a newcomer is led to each wrong field, skips every step that he may, and later is asked whether to go on',
  async ({ page, desk }) => {
    await openFirstTime(page)
    await button(page, 'REGISTER').click()
    // The field gets the focus before the screen shrinks, as when a keyboard opens. The
    // application must then bring the field into view by itself.
    await field(page, 'Set Password').focus()
    // The height of the screen above an open keyboard.
    await page.setViewportSize({ width: 390, height: 400 })
    await expect(field(page, 'Set Password')).toBeInViewport({ ratio: 0.9 })
    // Everything is still empty, so the first field in the form has to be named, scrolled to and
    // focused, although the focus was further down.
    await button(page, 'REGISTER').click()
    await expect(page.getByText('Please enter first name')).toBeInViewport()
    await expect(field(page, 'First name')).toBeFocused()
    await page.setViewportSize({ width: 390, height: 844 })

    // The file calls itself a JPEG but holds plain text, so it is only found out when the
    // application tries to read it.
    await pickPhoto(page, button(page, 'Profile photo'), Buffer.from('No picture'))
    await expectTold(page, 'This photo cannot be read here. Take it with the camera, or choose a JPEG.')
    await giveDetails(page, PHONE)
    await pickProfilePhoto(page)
    await proveNumber(page, desk)
    for (const title of ['Bank A/c Details', 'Personal Document']) {
      await expect(heading(page, title)).toBeVisible()
      // While one step gives way to the next, two SKIP buttons could be there at once, and
      // Playwright refuses to click when two match. This waits until one is left.
      await expect(button(page, 'SKIP')).toHaveCount(1)
      await button(page, 'SKIP').click()
    }
    // This text shows only if the company has added no fields.
    await expect(page.getByText('Vehicle image must be a front photo')).toBeVisible()
    await button(page, 'OKAY').click()
    await button(page, 'SKIP').click()
    await page.getByRole('dialog', { name: 'Register with Sample Driver' }).getByRole('button').click()
    // The vehicle was put off and not finished, so the registration opens at that step again,
    // while the two skipped before it do not come back.
    await resumeAt(page, desk, 'Add Vehicle')

    const rows = (await desk.panel('Newcomers'))?.filter(([driver]) => driver === '10 Jo Reed')
    // Skipped steps leave no rows at all, not even empty ones.
    expect(rows?.map(([, what]) => what)).toEqual(['Details', 'Photo'])
  },
)

journey('the store takes and deletes only what is signed with its key pair', async ({ address, world }) => {
  const { settings } = readBuildSettings('production')
  // The name holds a blank, quotes, a Cyrillic letter and brackets, because the signature covers
  // the encoded path and both sides must encode it alike. `encodeURIComponent` leaves the brackets
  // as they are, whereas AWS signing encodes them. `world` keeps the name apart from those of
  // other runs.
  const url = `${address}store/${settings.STORE_BUCKET}/900/${encodeURIComponent(`${world} "ф" (1).jpg`)}`
  const sign = (method: string, secretAccessKey = settings.STORE_SECRET_ACCESS_KEY) =>
    new AwsClient({
      service: 's3',
      region: settings.STORE_REGION,
      accessKeyId: settings.STORE_ACCESS_KEY_ID,
      secretAccessKey,
    }).sign(url, { method, body: 'photo', headers: { 'X-Amz-Acl': 'public-read' } })
  const statusOf = async (request: Request | string, init?: RequestInit) =>
    (await fetch(request, init)).status

  expect(await statusOf(url, { method: 'PUT' })).toBe(403)
  expect(await statusOf(await sign('PUT', 'another secret'))).toBe(403)
  // The headers are valid for `url`, but the path is part of what is signed, so they are worth
  // nothing for another file.
  expect(await statusOf(`${url}2`, { method: 'PUT', headers: (await sign('PUT')).headers })).toBe(403)
  expect(await statusOf(await sign('PUT'))).toBe(200)
  // The file exists by now, so the 403 is about the signature. Reading it afterwards shows that
  // the refused deletion has left it in place.
  expect(await statusOf(await sign('DELETE', 'another secret'))).toBe(403)
  expect(await (await fetch(url)).text()).toBe('photo')
  expect(await statusOf(await sign('DELETE'))).toBe(204)
  // A deleted file answers 403 and not 404, as S3 does to someone who may not list the bucket.
  expect(await statusOf(url)).toBe(403)
})

journey(
  'a newcomer joins the company of his area, and gives all that it wants, though the first reply to each call is lost',
  async ({ page, desk }) => {
    await desk.do('configure', { cm_010: 'Y' })
    const known = new Set<string>()
    let areas: { company_name: string; company_uuid: string }[] = []
    await page.route('**/api/v3**', async route => {
      const request = route.request()
      // A call is known by its method and path without the query, so the same path with other
      // parameters counts as a repeat and goes through.
      const call = `${request.method()} ${new URL(request.url()).pathname}`
      if (!known.has(call)) {
        // The call is noted before its reply is lost, so the next attempt gets an answer.
        // Otherwise no call would ever succeed.
        known.add(call)
        return loseReply(route)
      }
      if (!call.endsWith('operational_area')) return route.fallback()
      // The list of areas is fetched here to read it on the way, and is passed on unchanged. The
      // journey needs it below to know which company belongs to the area.
      const response = await route.fetch()
      areas = (await response.json()).data.list
      return route.fulfill({ response })
    })
    await openFirstTime(page)
    await button(page, 'REGISTER').click()
    await giveDetails(page, PHONE)
    await pickProfilePhoto(page)
    const area = button(page, 'Select Operational Area').first()
    // The choice of an area appears only after the form has been sent, and the lost replies can
    // make several presses necessary.
    await insist(page, 'REGISTER', area)
    await choose(page, 'Select Operational Area', 'Harbour')

    const code = page.getByText('Enter the 4-digit code sent to you at')
    await insist(page, 'REGISTER', code)
    const codes = () => codesOf(desk)
    const before = await codes()
    await enterCode(page, before.at(-1) ?? '')
    // The server has heard the code, whose reply was lost. It takes a code only once, so the newcomer asks for another.
    await button(page, 'RESEND(2)').click()
    await expect.poll(async () => (await codes()).length, { timeout: PATIENCE }).toBe(before.length + 1)
    // The wait is set up before the code is entered, since the request could otherwise be gone
    // before anyone listens.
    const made = page.waitForRequest(
      request => request.method() === 'POST' && new URL(request.url()).pathname.endsWith('auth/user'),
    )
    await enterCode(page, (await codes()).at(-1) ?? '')
    const harbour = areas.find(({ company_name }) => company_name === 'Harbour')
    // The account must be made under the key of the company that serves Harbour, as the list of
    // areas gave it.
    expect((await made).headers().apikey).toBe(harbour?.company_uuid)
    // The server gives one token for a code, and the reply with that token was lost.
    await insist(page, 'REGISTER', code)
    await enterCode(page, (await codes()).at(-1) ?? '')
    await expect(heading(page, 'Bank A/c Details')).toBeVisible()
    // A row turned into text joins its cells with commas, as in '10 Jo Reed,Details,…', and each
    // account has one such row. Exactly one means that the repeated calls, whose first attempts
    // the server had heard, made no second account.
    const accounts = (await desk.panel('Newcomers'))?.filter(row => /Jo Reed,Details/.test(String(row)))
    expect(accounts).toHaveLength(1)
  },
)

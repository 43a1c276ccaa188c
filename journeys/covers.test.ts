/*
 * Sends a request to an online driver while something else lies over his screens, and checks that
 * he can still see and accept it. Each entry of a table lays one cover, and may hand back a
 * function that lets a held call go on once the request shows. Two journeys are made from each
 * entry, one with an order and one with a ride. A separate test searches the sources for code that
 * draws above the screens, and compares the result with the table and a list of exceptions.
 */
import { readdir, readFile } from 'node:fs/promises'
import type { Locator, Page } from 'playwright'
import { test } from 'vitest'
import { openFromMenu, openNumberForm } from './accountSteps'
import { order, popup as orderPopup } from './foodSteps'
import { walkFullEdition } from './fullEdition'
import { type Desk, expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { button } from './steps'
import { shortTrip, startWork } from './taxiSteps'
import { changeTimers } from './timers'
import { amountField, openForm, openWallet } from './walletSteps'
import { TAKEN } from './workSteps'

walkFullEdition()

/** Whatever can lie over the screens of an online driver, or come later from a screen that a request has covered. */
type Cover = {
  /** The file that draws it above the screens. Absent if it is a screen. */
  drawnBy?: string
  /** Opens it from the online home. If it gives a function, that is called while the request shows. */
  lay(page: Page, desk: Desk): Promise<(() => unknown) | undefined>
  /** What the driver finds once the request has gone. Absent for what closes by itself. */
  remains?(page: Page): Locator
  /** It belongs to the phone, and so stays open over the accepted job. All others close with their screen. */
  isPhones?: true
}

/**
 * Leaves the check of the password unanswered and returns the function that lets it go on. The
 * call is held before Enter is pressed, since it could otherwise be answered before the request
 * comes.
 */
async function askForCode(page: Page, desk: Desk) {
  const { password } = await desk.driver('ready')
  await openFromMenu(page, 'Settings', 'My Profile', 'EDIT PROFILE')
  await openNumberForm(page)
  await page.getByLabel('New Mobile Number').fill('2025550188')
  await page.getByLabel('Current Password').fill(password)
  const release = await holdCalls(page, 'check_password')
  await page.getByLabel('Current Password').press('Enter')
  return release
}

const covers: Record<string, Cover> = {
  'the spinner of a call that takes long': {
    drawnBy: 'src/ui/dialogs/Popup.tsx',
    // Drops the function that askForCode returns, so the call stays held and the spinner is still
    // there when the request has gone. The next entry returns it, and so gets the screen that
    // follows.
    async lay(page, desk) {
      await askForCode(page, desk)
    },
    // The screen of the order may have a spinner of its own.
    remains: page => page.getByRole('dialog', { name: 'Loading' }),
  },
  'the code screen that follows from such a call': {
    lay: askForCode,
    remains: page => button(page, 'VERIFY'),
  },
  'the splash of a new language': {
    async lay(page) {
      await openFromMenu(page, 'Settings', 'Change Language')
      await page.getByRole('radio', { name: 'Polski' }).click()
      // Held only after the language is chosen and before DONE, so that the splash still waits for
      // this call when the request arrives.
      const release = await holdCalls(page, 'auth/user')
      await button(page, 'DONE').click()
      return release
    },
    remains: page => page.getByRole('button', { name: 'Menu' }),
  },
  'a question': {
    drawnBy: 'src/ui/dialogs/Popup.tsx',
    async lay(page) {
      await button(page, 'Offline').click()
      await button(page, 'YES').waitFor()
    },
    remains: page => button(page, 'YES'),
  },
  "the question about a top-up's charges": {
    drawnBy: 'src/ui/dialogs/Popup.tsx',
    async lay(page) {
      await openWallet(page)
      await openForm(page, '12')
      await page.getByRole('radio').first().click()
      const release = await holdCalls(page, 'other_charges')
      await button(page, 'DONE').click()
      return release
    },
    // Either the button to pay or the field for the amount will do. If both are there, first()
    // keeps the locator from matching two elements, which the expectation would reject.
    remains: page => page.getByRole('button', { name: /^Pay/ }).or(amountField(page)).first(),
  },
  'a hint': {
    drawnBy: 'src/ui/dialogs/Tooltip.tsx',
    async lay(page) {
      await openFromMenu(page, 'Settings', 'My Profile', 'EDIT PROFILE')
      await page.getByRole('dialog', { name: /selfie/ }).waitFor()
    },
    remains: page => page.getByRole('dialog', { name: /selfie/ }),
  },
  'a menu': {
    drawnBy: 'src/ui/choices/PopupMenu.tsx',
    async lay(page) {
      await openFromMenu(page, 'Summary')
      await page.getByRole('button', { expanded: false }).last().click()
      await page.getByRole('menu').waitFor()
    },
    remains: page => page.getByRole('menu'),
  },
  'the side menu': {
    async lay(page) {
      await button(page, 'Menu').click()
      await button(page, 'Wallet').waitFor()
    },
    remains: page => button(page, 'Wallet'),
  },
  'the support chat': {
    drawnBy: 'src/platform/supportChat/deskChat.tsx',
    async lay(page) {
      await openFromMenu(page, 'Support')
      await page.frameLocator('iframe').getByLabel('Message').fill('Where is')
    },
    remains: page => page.getByRole('dialog', { name: 'Support' }),
  },
  "an alert of the phone's own": {
    drawnBy: 'phone/Alert.ts',
    async lay(page, desk) {
      await desk.do('configure', { cm_005: 'Y' })
      await page.reload()
      await openFromMenu(page, 'Refer & Earn')
      // This browser has no way to share, and shows the text instead.
      await button(page, 'INVITE FRIENDS').click()
      await page.getByRole('alertdialog').waitFor()
      // The page was loaded anew for the setting, so the request has to wait until the desk lists
      // such a topic for the driver again.
      await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
    },
    remains: page => page.getByRole('alertdialog'),
    isPhones: true,
  },
  'a toast and a banner': {
    drawnBy: 'src/platform/NoticeArea.tsx',
    async lay(page, desk) {
      await order(desk)
      await button(page, 'ACCEPT').waitFor()
      // The banner must not go by itself before the next request comes.
      await page.evaluate(changeTimers, { waits: [5000], times: 1000 })
      await desk.do('cancel')
      await page.getByRole('alert').waitFor()
    },
  },
  'a dozen notices': {
    drawnBy: 'src/platform/notificationTray.ts',
    async lay(page, desk) {
      for (let count = 0; count < 12; count++) await desk.do('inbox', { event: 'onAdminCancel', body: '{}' })
      await page.getByRole('region', { name: 'Notifications' }).getByRole('button').first().waitFor()
    },
  },
}

/** Files that may draw above the screens although they cover nothing, and why. */
const HARMLESS = {
  'phone/AccessibilityInfo.ts': 'is heard and not seen',
  'phone/StatusBar.ts': 'measures the edge of the screen',
  'phone/WebView.tsx': 'stands in a window of its own',
  'src/platform/connection.ts': 'opens databases in a hidden frame',
  'src/platform/photos.ts': "opens the phone's own picker",
  'src/ui/MyMap/MapMarker.tsx': 'stands on a map',
}

test('whatever draws above the screens is tried with a request', async () => {
  const files = ['src', 'phone'].map(async folder =>
    (await readdir(folder, { recursive: true })).map(file => `${folder}/${file}`),
  )
  const sources = (await Promise.all(files)).flat().filter(file => /(?<!test|d)\.tsx?$/.test(file))
  const drawing: string[] = []
  for (const file of sources.filter(name => !name.includes('/testing/')))
    if (
      /createPortal\(|position: ?'?fixed|showModal|body\.append\(|<Modal\b/.test(await readFile(file, 'utf8'))
    )
      drawing.push(file)
  // Entries without drawnBy are screens of their own, and add nothing here.
  const known = [...Object.keys(HARMLESS), ...Object.values(covers).flatMap(({ drawnBy }) => drawnBy ?? [])]
  // The lists must agree both ways: a file that newly draws above the screens fails the test, and
  // so does a listed one that no longer does. The set is needed because several covers name the
  // same file, as three do with Popup.tsx.
  expect(drawing.sort()).toEqual([...new Set(known)].sort())
})

/**
 * Knows the Polish label too, because one cover changes the language before the request comes.
 */
const acceptButton = (page: Page) => page.getByRole('button', { name: /^(ACCEPT|PRZYJMIJ)$/ })

/** Touches the place of the button, whatever lies over it. */
const tapAccept = (page: Page) => acceptButton(page).click({ force: true })

for (const [name, { lay, remains, isPhones }] of Object.entries(covers)) {
  journey(`the request of an order covers ${name}, which is unchanged afterwards`, async ({ page, desk }) => {
    await startWork(page, desk)
    const goOn = await lay(page, desk)
    await order(desk)
    await expect(orderPopup(page)).toBeVisible()
    // Only now may a held call be answered, so its result arrives underneath a request that
    // already shows.
    await goOn?.()
    // A cover that should remain needs two requests: the first is cancelled to see that the cover
    // is still there, and the second is accepted. A cover that closes by itself has nothing to
    // look for, so its first request is accepted at once.
    if (remains) {
      await desk.do('cancel')
      await expect(orderPopup(page)).toBeHidden()
      await expect(remains(page)).toBeVisible()
      await order(desk)
    }
    // The forced click goes to whatever is on top at that place. If the cover lay above the
    // request, it would take the tap, and the trip would never count as taken below.
    await tapAccept(page)
    // Looks at the last trip, because earlier ones in the same journey may have been cancelled.
    await expect.poll(async () => (await desk.driver('ready')).trips.at(-1)).toMatch(TAKEN)
    if (remains && !isPhones) await expect(remains(page)).toBeHidden()
  })

  // One request is enough here: what remains of the cover is checked with the order alone.
  journey(`the request of a ride covers ${name}`, async ({ page, desk }) => {
    await startWork(page, desk)
    const goOn = await lay(page, desk)
    await desk.do('request', shortTrip)
    await expect(acceptButton(page)).toBeVisible()
    await goOn?.()
    await tapAccept(page)
    await expect.poll(async () => (await desk.driver('ready')).trips.at(-1)).toMatch(TAKEN)
  })
}

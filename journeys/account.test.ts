/*
 * Plays in a browser what a driver does with his account: plan, profile, password, deletion,
 * contacts, content pages and notices. A journey takes a driver from the desk, signs him in,
 * presses what he would press, and often asks the desk afterwards what the server has kept. The
 * desk also sets the scene, for example with money in a wallet or the text of a page. Helpers that
 * lose or delay a reply are set up before the press that sends the call, or they would miss it.
 */
import type { Page } from 'playwright'
import { expectSignedOut, openFromMenu, rowOf, workASecond } from './accountSteps'
import { type Desk, expect, journey } from './journey'
import { delayNextCall, loseNextReply } from './lostReply'
import { losePhoto, openCamera, pickPhoto } from './photoSteps'
import { openSignedIn } from './signedIn'
import { button, enter, enterNumber, enterPassword, expectTold } from './steps'
import { goOffline, goOnline, onlineButton } from './workSteps'

/**
 * Needs a home that shows the driver's problems, as it does for one without a plan; the plans are
 * reached through that notice and not through the menu.
 */
async function openPlans(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'There are some issue' }).click()
  await button(page, 'Subscribe Now').click()
}

/** Signs in a driver who has money for one plan, and marks that. */
async function choosePlan(page: Page, desk: Desk) {
  const driver = await desk.driver('no plan')
  await desk.do('driver', { driver: String(driver.id), services: '1' })
  // The wallet is filled before the page opens, so the first press of SUBSCRIBE NOW can already
  // succeed.
  await desk.do('wallet', { driver: String(driver.id), amount: '50' })
  await openSignedIn(page, driver)
  await openPlans(page)
  await page.getByRole('radio', { name: /^Monthly/ }).click()
  return driver
}

// The driver starts without enough money, so one journey covers the refusal as well as the
// purchase.
journey('a driver without a plan buys one, goes online, and stops its renewal', async ({ page, desk }) => {
  const driver = await desk.driver('no plan')
  await desk.do('driver', { driver: String(driver.id), services: '1' })
  await openSignedIn(page, driver)
  await openPlans(page)
  await page.getByRole('radio', { name: /^Monthly/ }).click()
  await button(page, 'SUBSCRIBE NOW').click()
  await expectTold(page, 'Your wallet does not hold enough for this plan')

  // The money arrives while the plans are open. The second press has to succeed without a reload,
  // so the page may not hold on to the earlier refusal.
  await desk.do('wallet', { driver: String(driver.id), amount: '50' })
  await button(page, 'SUBSCRIBE NOW').click()
  await button(page, 'OKAY').click()
  await goOnline(page)
  // The balance comes from the desk and not from the screen, so 20 is what the server has left in
  // the wallet after the purchase.
  expect(await rowOf(page, driver)).toMatchObject({ balance: 20 })

  await openFromMenu(page, 'My Subscription')
  await expect(page.getByText('Auto Renew On')).toBeVisible()
  await button(page, 'STOP AUTO RENEW').click()
  await expect(page.getByText('Expires On')).toBeVisible()
})

journey('profile, photo, bank account and a document are there after a reload', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Settings', 'My Profile')
  await expect(page.getByText('1 Harbour Street')).toBeVisible()
  await button(page, 'EDIT PROFILE').click()
  await page.getByLabel('Last Name').fill('Moor')
  await page.getByRole('radio', { name: 'Female' }).click()
  await pickPhoto(page, page.getByRole('button', { name: /photo/i }))
  await button(page, 'SAVE').click()
  await expectTold(page, 'Profile Updated Successfully')
  await button(page, 'Back').click()

  await button(page, 'Bank A/c Details').click()
  // Waiting for the stored bank name shows that the form has its values, so that they cannot
  // arrive later and replace the 777 typed next.
  await expect(page.getByLabel('Bank Name')).toHaveValue('Harbour Bank')
  await page.getByLabel('Account Number').fill('777')
  await button(page, 'SAVE').click()
  await expectTold(page, 'Bank details updated')

  await button(page, 'Personal Document').click()
  // The document starts as approved. The new photo has to bring it back to the desk for a
  // decision, which is why the same place shows 'Pending' after the reload.
  await expect(page.getByRole('img', { name: 'Approved' })).toBeAttached()
  await pickPhoto(page, button(page, 'EDIT'))
  await button(page, 'SUBMIT').click()
  await expectTold(page, 'Documents successfully uploaded.')
  // The empty object in the third cell matches an object with any content, so this checks whose
  // document waits and which one, but not its picture.
  expect(await desk.panel('Documents to review')).toMatchObject([['Ada', 'Driving licence', {}]])

  // The reload drops what the page holds in memory, so the values below must have been stored.
  await page.reload()
  await openFromMenu(page, 'Settings', 'Personal Document')
  await expect(page.getByRole('img', { name: 'Pending' })).toBeAttached()
  // The wait for the download starts together with the click; if it began after the click, a quick
  // download could be over before anyone listened. The name of the file is that of the document
  // without its space.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Download').click()])
  expect(download.suggestedFilename()).toBe('Drivinglicence.jpg')
  await button(page, 'Back').click()
  await button(page, 'Bank A/c Details').click()
  await expect(page.getByLabel('Account Number')).toHaveValue('777')
  await button(page, 'Back').click()
  await button(page, 'My Profile').click()
  await expect(page.getByText('Female')).toBeVisible()
  await expect(page.getByText('Ada Moor').last()).toBeVisible()
  // A picture that fails to load has a natural width of 0, so 320 proves that the photo itself
  // came back and not just an element with its address.
  await expect(page.locator('img[src*="/900/profile/driver/"]').last()).toHaveJSProperty('naturalWidth', 320)
})

journey(
  'changes of the profile are still there after the phone has reloaded the page at its camera',
  async ({ page, desk }) => {
    await openSignedIn(page, await desk.driver('ready'))
    await openFromMenu(page, 'Settings', 'My Profile')
    await button(page, 'EDIT PROFILE').click()
    await page.getByLabel('Last Name').fill('Moor')
    await losePhoto(page, page.getByRole('button', { name: /photo/i }))
    // The name was typed but not saved when the page was lost, so it can be here only if the
    // unfinished form was kept outside the page's memory.
    await expect(page.getByLabel('Last Name')).toHaveValue('Moor')
    await button(page, 'SAVE').click()
    await expectTold(page, 'Profile Updated Successfully')

    await openFromMenu(page, 'Settings', 'Personal Document')
    await pickPhoto(page, button(page, 'EDIT'))
    await expect(button(page, 'SUBMIT')).toBeEnabled()
    // A photo is already chosen when the second one is taken and the page is lost. SUBMIT must
    // still work afterwards.
    await losePhoto(page, button(page, 'EDIT'))
    await button(page, 'SUBMIT').click()
    await expectTold(page, 'Documents successfully uploaded.')

    await button(page, 'Back').click()
    await page.reload()
    await openFromMenu(page, 'Settings', 'Personal Document')
    const camera = await openCamera(page, button(page, 'EDIT'))
    // An empty list stands for a camera that is left without a photo. The reload after it has to
    // end at a home where the menu opens, not in a form waiting for a picture.
    await camera.setFiles([])
    await page.reload()
    await openFromMenu(page, 'Settings')
  },
)

journey('a new password takes the driver offline and signs him out', async ({ page, desk }) => {
  // He must have worked for a while, because expectSignedOut also looks for reported hours.
  const driver = await workASecond(page, desk)
  await openFromMenu(page, 'Settings', 'Change Password')
  await page.getByLabel('Old Password').fill(driver.password)
  // The space at the end is deliberate: the confirmation and the later sign-in do without it, so
  // it must not become part of the password.
  await page.getByLabel('New Password').fill('other#5678 ')
  await enter(page, 'Confirm Password', 'other#5678')
  // The desk is asked before Logout is pressed, so it is the change of password, and not that
  // button, that takes him offline.
  await expectSignedOut(page, driver, 'Password changed')

  await enterNumber(page, driver)
  await enterPassword(page, 'other#5678')
  await expect(onlineButton(page)).toBeVisible()
})

// Three calls are carried out by the server while the page never gets their replies. Each time the
// page has to show success, and a repeated attempt must not act twice.
journey(
  'what the server has done is shown as done, and done only once, although its reply was lost',
  async ({ page, desk }) => {
    const driver = await choosePlan(page, desk)
    await loseNextReply(page, /subscription\/assign/)
    await button(page, 'SUBSCRIBE NOW').click()
    await button(page, 'OKAY').click()
    // A plan charged a second time would leave a balance other than 20.
    expect(await rowOf(page, driver)).toMatchObject({ balance: 20 })

    await openFromMenu(page, 'Settings', 'Emergency Contacts', '+Add more contacts')
    await page.getByRole('radio', { name: /Kofi/ }).click()
    await loseNextReply(page, /user_contacts/)
    await button(page, 'DONE').click()
    await expect(page.getByText('+225 0712345678')).toBeVisible()
    // One row means that the contact was not stored again when the page found out what had become
    // of its call.
    expect(await desk.panel('Emergency contacts')).toHaveLength(1)
    await button(page, 'Back').click()

    await button(page, 'Change Password').click()
    await page.getByLabel('Old Password').fill(driver.password)
    await page.getByLabel('New Password').fill('other#5678')
    await loseNextReply(page, /change_password/)
    await enter(page, 'Confirm Password', 'other#5678')
    // The dialog is used directly and not through expectSignedOut, since this driver has not been
    // online and has no hours to report.
    await page
      .getByRole('dialog', { name: 'Password changed' })
      .getByRole('button', { name: 'Logout' })
      .click()
    await enterNumber(page, driver)
    await enterPassword(page, 'other#5678')
    await expect(onlineButton(page)).toBeVisible()
  },
)

journey(
  'a driver who reloads the page while the server sells him a plan is not offered it again',
  async ({ page, desk }) => {
    const driver = await choosePlan(page, desk)
    // Nothing is awaited here: the result has a promise for the moment the call leaves the page,
    // and act, which lets it go on to the server.
    const purchase = delayNextCall(page, /subscription\/assign/)
    await button(page, 'SUBSCRIBE NOW').click()
    // Without this wait the reload could come before the call was sent, and there would be no
    // purchase under way.
    await purchase.sent
    await page.reload()
    await openPlans(page)
    // A button also counts as hidden while nothing is loaded, so the plans must be visible before
    // its absence means anything.
    await expect(page.getByText('Monthly')).toBeVisible()
    await expect(button(page, 'SUBSCRIBE NOW')).toBeHidden()
    // The server sells the plan only now, after the reload. The new page has to learn of it
    // without a further press.
    await purchase.act()
    await expect(page.getByText('Subscription Assigned Successfully')).toBeVisible()
    expect(await rowOf(page, driver)).toMatchObject({ balance: 20 })
  },
)

journey('once a driver has deleted his account, nothing of his is on the phone', async ({ page, desk }) => {
  const first = await workASecond(page, desk)
  const next = await desk.driver('no plan')
  // The notice gives the region something to hold, so that its disappearance after the deletion
  // can be seen.
  await desk.do('inbox', { event: 'onAdminCancel', body: '{}' })
  const notices = page.getByRole('region', { name: 'Notifications' })
  await expect(notices).toBeAttached()
  // The first attempt is made while he is online and must be turned down.
  await openFromMenu(page, 'Settings', 'My Profile', 'DELETE ACCOUNT?')
  await expect(page.getByText('Your account can be deleted once you are offline')).toBeVisible()
  // OKAY closes the message, and the two Backs lead from the profile through the settings to the
  // home, where he can go offline.
  for (const name of ['OKAY', 'Back', 'Back']) await button(page, name).click()
  await goOffline(page)
  await openFromMenu(page, 'Settings', 'My Profile', 'DELETE ACCOUNT?', 'Yes')
  await expect(notices).not.toBeAttached()
  await enterNumber(page, next)
  // The deleted driver keeps a row at the desk, with no connection and no topics left.
  expect(await rowOf(page, first)).toMatchObject({ state: 'deleted', online: [], topics: '' })
  await enterPassword(page, next.password)
  await expect(onlineButton(page)).toBeVisible()

  // A second look after a reload covers what the phone has stored, not just what the page had in
  // memory.
  await page.reload()
  await expect(onlineButton(page)).toBeVisible()
  await openFromMenu(page, 'Settings', 'My Profile')
  // The next driver's plate must be there first, because a count of 0 would also hold on a page
  // that is still empty.
  await expect(page.getByText('SMP 107')).toBeVisible()
  await expect(page.getByText(/Ada|SMP 101/)).toHaveCount(0)
  expect(await rowOf(page, next)).toMatchObject({ online: [], topics: '', hours: {} })
})

journey('the driver asks for help, and adds and deletes an emergency contact', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'HELP', 'A payout is missing')
  await page.getByLabel('Message').fill('That of Monday')
  await button(page, 'SUBMIT').click()
  await expect(button(page, 'I get no requests')).toBeVisible()
  // Comparing the whole list shows that the issue was sent once, with the topic and the message in
  // their own cells.
  expect(await desk.panel('Issues')).toEqual([['Ada', '', 'A payout is missing', 'That of Monday']])

  await page.reload()
  await openFromMenu(page, 'Settings', 'Emergency Contacts', '+Add more contacts')
  await page.getByRole('radio', { name: /Kofi/ }).click()
  await button(page, 'DONE').click()
  await expect(page.getByText('+225 0712345678')).toBeVisible()
  // The two spaces in the name are part of the expected value: it reaches the desk as the phone's
  // contact has it.
  expect(await desk.panel('Emergency contacts')).toEqual([['Ada', 'Kofi  Yao', '+225 0712345678']])
  await page.getByRole('button', { name: /^More/ }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await expect(page.getByText('+225 0712345678')).toBeHidden()
  expect(await desk.panel('Emergency contacts')).toEqual([])
})

/**
 * Each entry tries something that a content page must not do, and counts as refused if it throws.
 * The names are joined in the order they are written, so an attempt that succeeds is missing from
 * the text and the comparison fails. A new entry has to be added to the expected text too.
 */
const PRYING_PAGE = `<body><script>
  const tries = {
    storage: () => Object.keys(localStorage),
    database: () => indexedDB.open('any'),
    cookie: () => document.cookie,
    document: () => top.document.title,
    steering: () => { top.location = 'about:blank' },
  }
  const refused = Object.keys(tries).filter(name => {
    try { tries[name]() } catch { return true }
  })
  document.body.append('Refused: ' + refused)
</script>`

journey('a content page can read no token, nor change what is around it', async ({ page, desk }) => {
  await desk.do('content-page', { page: 'terms_of_use', content: PRYING_PAGE })
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Settings', 'About')
  await expect(page.frameLocator('iframe').getByRole('heading')).toHaveText('About us')
  await button(page, 'Back').click()

  // The page tries to lead the application elsewhere. The browser refuses, and reports that as an error.
  page.removeAllListeners('console')
  await button(page, 'Terms & Conditions').click()
  const content = page.getByTitle('Terms & Conditions').contentFrame()
  await expect(content.getByText(/^Refused/)).toHaveText('Refused: storage,database,cookie,document,steering')
  // The heading lies outside the frame, so it shows that the attempt to steer the top window left
  // the application in place.
  await expect(page.getByRole('heading', { name: 'Terms & Conditions' })).toBeVisible()
})

/**
 * The links wrap a bold text or a drawing, so a click lands on an inner element and the link has
 * to be found from there. The tall paragraph keeps the last heading out of view until something
 * scrolls to it.
 */
const LINKED_PAGE = `<a href="#rules"><b>Rules</b></a> <a href="mailto:office@company.test">Write to us</a>
  <svg width="0" height="0"><symbol id="sign"><rect width="40" height="40" /></symbol></svg>
  <a href="https://partner.test/terms"><b>Our partner</b></a>
  <a href="https://partner.test/"><svg width="40" height="40"><use href="#sign" /></svg></a>
  <p style="height: 3000px"></p><h2 id="rules">The rules</h2>`

journey(
  'a link in the terms to another site opens in a window, and one within them scrolls',
  async ({ page, phone, desk }) => {
    // The test answers for the partner's site itself. The DENY header keeps that page from showing
    // inside the frame, and its script writes the opener after the word, which gives 'Partnernull'
    // if the new window has no hold on the application.
    await phone.route('https://partner.test/**', route =>
      route.fulfill({
        contentType: 'text/html',
        headers: { 'X-Frame-Options': 'DENY' },
        body: '<script>document.write("Partner", opener)</script>',
      }),
    )
    await desk.do('content-page', { page: 'terms_of_use', content: LINKED_PAGE })
    await openSignedIn(page, await desk.driver('ready'))
    await openFromMenu(page, 'Settings', 'Terms & Conditions')
    const content = page.getByTitle('Terms & Conditions').contentFrame()
    await content.getByText('Write to us').click()
    for (const part of [content.getByText('Our partner'), content.locator('use')]) {
      // The promise is taken before the click and awaited after it, so a window that opens at once
      // is not missed.
      const opened = phone.waitForEvent('page')
      await part.click()
      await expect((await opened).getByText('Partnernull')).toBeVisible()
    }

    // Without exact, the text would also match the heading 'The rules'.
    await content.getByText('Rules', { exact: true }).click()
    await expect(content.getByRole('heading', { name: 'The rules' })).toBeInViewport()
    // The application and two partner windows make three, so neither the mail link nor the link
    // within the page has opened one.
    expect(phone.pages()).toHaveLength(3)
  },
)

journey('2,000 notices scroll to their end with few rows in the page', async ({ page, desk }) => {
  await desk.do('notice', { count: '1998' })
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Notifications')
  await expect(page.getByText('News 1998')).toBeVisible()
  // This runs inside the browser, so that scrolling and counting need no round trip for each step.
  const mostRows = await page.getByText('News 1998').evaluate(async firstRow => {
    // The list is found as the nearest ancestor that scrolls, whatever its name or class.
    let list: Element | null = firstRow
    while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement
    let most = 0
    // The last notice is not in the page until the end is near, so its text tells when to stop.
    // One jump may not be enough, as the height can change while rows are drawn; each round
    // therefore jumps again and waits for a frame.
    while (list && !list.textContent?.includes('Welcome, Ada')) {
      list.scrollTop = list.scrollHeight
      // The greatest count is kept, because rows come and go and the final number alone would hide
      // a peak.
      most = Math.max(most, list.querySelectorAll('[role=button]').length)
      await new Promise(requestAnimationFrame)
    }
    return most
  })
  expect(mostRows).toBeLessThan(150)
  // The last row must also still open its notice after all that scrolling.
  await page.getByText('Welcome, Ada', { exact: true }).click()
  await expect(page.getByText('We are glad that you drive with us.')).toBeVisible()
})

/*
 * Checks how the application starts: what a newcomer sees while scripts and answers are still on
 * their way, what outlasts a reload, what happens if the stored data can't be read, and how much
 * script the first screen loads. The journeys about the splash hold calls back and release them
 * one after the other, so that each stage stays long enough to be looked at.
 */
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { locationNotice, openFirstTime, signInButton } from './steps'

/**
 * A kilobyte is 1000 bytes here, counted after gzip.
 */
const MOST_KILOBYTES = 260

journey('a newcomer sees the splash and then the landing screen', async ({ page }) => {
  const giveAnswer = await holdCalls(page, 'base/module_config')
  await page.goto('/')
  await expect(page.getByText('Loading....')).toBeVisible()
  giveAnswer()
  await locationNotice(page).getByRole('button', { name: 'OKAY' }).click()
  await expect(page.getByText('Welcome to')).toBeVisible()
  await expect(page.getByRole('button', { name: 'REGISTER' })).toBeVisible()
  await expect(signInButton(page)).toBeVisible()
})

journey(
  'the splash shows before any script has come, and does not move when the application takes over',
  async ({ page }) => {
    // The count at the end needs the animation to run, so the page must not ask for reduced
    // motion.
    await page.emulateMedia({ reducedMotion: 'no-preference' })
    await page.addInitScript(() => {
      addEventListener('animationstart', ({ target }) => {
        if ((target as Element).querySelector('img')) performance.mark('the art moves in')
      })
    })
    const giveScripts = await holdCalls(page, 'assets/*.js')
    // The splash waits for the company's configuration.
    const giveAnswers = await holdCalls(page, 'api/*')

    // The load event can't come while the scripts are held, so waiting for it, as goto does by
    // default, would hang.
    await page.goto('/', { waitUntil: 'commit' })
    const art = page.locator('img')
    await expect(art).toBeInViewport({ ratio: 1 })
    // The art is measured only once it stands still. An animation that repeats endlessly on this
    // page would never finish, and this line would wait for it in vain.
    await art.evaluate(() => Promise.all(document.getAnimations().map(({ finished }) => finished)))
    const place = await art.boundingBox()
    if (!place) throw new Error('The art has no place')
    const shown = await page.screenshot({ clip: place })
    // This picture has the same size but is taken at the top edge. If both were equal, the art
    // would not have been painted, and the comparison further down could succeed with two blank
    // pictures.
    const besideIt = await page.screenshot({ clip: { ...place, y: 0 } })
    expect(shown.equals(besideIt)).toBe(false)

    giveScripts()
    await locationNotice(page).getByRole('button', { name: 'OKAY' }).click()
    // Once this element is gone, the application has taken over. Comparing earlier would only
    // compare the first splash with itself.
    await expect(page.locator('#launch')).toHaveCount(0)
    expect(await art.boundingBox()).toEqual(place)
    expect((await page.screenshot({ clip: place })).equals(shown)).toBe(true)
    // A second mark would mean that the art moved in again when the application took over.
    expect(await page.evaluate(() => performance.getEntriesByName('the art moves in').length)).toBe(1)

    giveAnswers()
    await expect(signInButton(page)).toBeVisible()
  },
)

journey('what the application has stored is there after a reload', async ({ page }) => {
  await openFirstTime(page)
  await page.reload()
  await expect(signInButton(page)).toBeVisible()
  await expect(locationNotice(page)).toBeHidden()
})

/** Replaces all that the application has stored by rubbish, and gives the number of entries. */
const spoilStorage = (page: Page) =>
  page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error)
      })
    for (const name of Object.keys(localStorage)) localStorage.setItem(name, 'spoilt')
    // No version is given, so the database opens as the application left it.
    const database = await settled(indexedDB.open('sealed-storage'))
    const entries = database.transaction('entries', 'readwrite').objectStore('entries')
    const names = await settled(entries.getAllKeys())
    // The transaction stays open only while its own requests follow one another. Awaiting anything
    // else in this loop would let it commit, and the next put would fail.
    for (const name of names) await settled(entries.put('spoilt', name))
    return names.length
  })

journey('the application starts as on a new phone if what it has stored is unreadable', async ({ page }) => {
  await openFirstTime(page)
  // This page has the same origin and so the same storage, but the application doesn't run in it
  // and can't write good data over the rubbish.
  await page.goto('/desk/log')
  expect(await spoilStorage(page)).toBeGreaterThan(0)
  await openFirstTime(page)
})

journey('the first screen needs little script', async ({ page }) => {
  // The listener can't be awaited, so it collects promises, which are settled after the screen has
  // opened.
  const scripts: Promise<Buffer>[] = []
  page.on('response', response => {
    if (response.headers()['content-type']?.includes('javascript')) scripts.push(response.body())
  })
  await openFirstTime(page)
  // Each script is compressed by itself. Two that come to 100,000 and 50,000 bytes count as 150
  // kilobytes.
  const sizes = (await Promise.all(scripts)).map(script => gzipSync(script, { level: 9 }).length)
  const kilobytes = sizes.reduce((sum, size) => sum + size, 0) / 1000
  console.log(
    `The first screen needs ${kilobytes.toFixed(1)} kB of compressed script (at most ${MOST_KILOBYTES})`,
  )
  // A sum of 0 would mean that no response was recognised as script, and the upper limit would
  // then hold without having measured anything.
  expect(kilobytes).toBeGreaterThan(0)
  expect(kilobytes).toBeLessThanOrEqual(MOST_KILOBYTES)
})

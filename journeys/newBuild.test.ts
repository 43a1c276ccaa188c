import { createHash, generateKeyPairSync } from 'node:crypto'
import { cp, mkdir, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Logger, Page } from 'playwright'
import { heldFiles, keptBuilds, untilHeld } from './buildSteps'
import { expect, journey, PATIENCE } from './journey'
import { driveUnseen, expectWholeRoad, setOutWithRider, useOwnPositions } from './phoneSteps'
import { buildWith, startServer } from './startServer'
import { button, closeApplication, openFirstTime, signInButton } from './steps'

const { privateKey, publicKey } = generateKeyPairSync('ec', {
  namedCurve: 'P-256',
  privateKeyEncoding: { format: 'der', type: 'pkcs8' },
  publicKeyEncoding: { format: 'der', type: 'spki' },
})
const signing = {
  UPDATE_KEY_ANDROID: 'k'.repeat(37),
  UPDATE_PUBLIC_KEY: publicKey.toString('base64'),
  UPDATE_PRIVATE_KEY: privateKey.toString('base64'),
}

const folder = await mkdtemp(join(tmpdir(), 'builds-'))
const [served, next] = [join(folder, 'served'), join(folder, 'next')]

const usual = process.env.OUT_DIR || 'dist'

/** Replaces all files of a server at once. A reply whose file became shorter meanwhile would never end. */
async function deploy(build: string, root: string): Promise<void> {
  const [fresh, old] = [`${root}-fresh`, `${root}-old`]
  await cp(build, fresh, { recursive: true })
  await mkdir(root, { recursive: true })
  await rename(root, old)
  await rename(fresh, root)
  await rm(old, { recursive: true })
}

/**
 * Writes the keys into the page of a finished build, which spares another build. There is no valid notice of an update
 * yet.
 */
async function giveUpdateKeys(root: string): Promise<void> {
  const [pageFile, workerFile] = [join(root, 'index.html'), join(root, 'serviceWorker.js')]
  const hashOf = (text: string) => createHash('sha256').update(text).digest('base64')
  const page = await readFile(pageFile, 'utf8')
  const withKeys = page.replace(
    /"(UPDATE_KEY_ANDROID|UPDATE_PUBLIC_KEY)":""/g,
    (_, name: keyof typeof signing) => `"${name}":"${signing[name]}"`,
  )
  await writeFile(pageFile, withKeys)
  await writeFile(workerFile, (await readFile(workerFile, 'utf8')).replace(hashOf(page), hashOf(withKeys)))
  await writeFile(join(root, 'update.json'), '{}')
}

journey.override('serviceWorkers', 'allow')
// biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
journey.override('address', { scope: 'file' }, async ({}, { onCleanup }) => {
  let stop = () => {}
  onCleanup(async () => {
    stop()
    await rm(folder, { recursive: true })
  })
  await buildWith({ ...signing, OUT_DIR: next, VERSION_CODE: '2' })
  await deploy(usual, served)
  await giveUpdateKeys(served)
  const server = await startServer({ OUT_DIR: served })
  stop = server.stop
  return server.address
})

const scriptOf = (page: Page) => page.locator('script[type=module]').getAttribute('src')

/**
 * Has the browser look for a new service worker, as it may at any time, and waits until that has taken over. A reload
 * before that would hang, though only in a browser that Playwright controls. The calls keep the worker busy.
 */
const renewWorker = (page: Page) =>
  page.evaluate(async patience => {
    const signal = AbortSignal.timeout(patience)
    let hasTakenOver = false
    navigator.serviceWorker.addEventListener('controllerchange', () => {
      hasTakenOver = true
    })
    await (await navigator.serviceWorker.ready).update()
    while (!hasTakenOver) await fetch('/desk/drivers', { signal })
  }, PATIENCE)

/** The state of a newer service worker some time after its arrival. One that waits does not disturb a page that starts. */
const stateOfNewerWorker = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    const newer = registration.installing ?? registration.waiting
    while (newer?.state === 'installing') await new Promise(done => setTimeout(done, 100))
    await new Promise(done => setTimeout(done, 2000))
    return newer?.state
  })

/** Ends the phone's service workers, as the browser does if they have nothing to do. */
async function endWorkers(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('ServiceWorker.enable')
  await session.send('ServiceWorker.stopAllWorkers')
  await session.detach()
}

journey(
  'a new build is used only once its signed notice is there, and the running trip goes on in it',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    await setOutWithRider(page, desk)
    await untilHeld(page)
    const old = await scriptOf(page)

    // The server has no file of the old build any more, and the signature of its notice is wrong.
    await deploy(next, served)
    const noticeFile = join(served, 'update.json')
    const notice = await readFile(noticeFile, 'utf8')
    await writeFile(noticeFile, notice.replace('false', 'true'))
    await renewWorker(page)

    // The old build is not broken, though these pages never get to their splash.
    for (let count = 0; count < 4; count++) {
      const other = await phone.newPage()
      await other.goto('/')
      await expect(other.getByRole('heading', { name: 'The app is open elsewhere' })).toBeVisible()
      await other.close()
    }

    const isRefused = page.waitForEvent('console', message => message.text().includes('not signed'))
    await page.reload()
    await isRefused
    await expect(button(page, 'COMPLETE')).toBeVisible()
    expect(await scriptOf(page)).toBe(old)

    await writeFile(noticeFile, notice)
    await page.reload()
    await button(page, 'Not Now').click()
    // A screen that the old build has not opened yet.
    await button(page, '+ Tolls').click()
    await button(page, 'View Tolls').click()
    await expect(page.getByRole('heading', { name: /Tolls/ })).toBeVisible()
    expect(await scriptOf(page)).toBe(old)

    await closeApplication(page)
    await driveUnseen(page)
    await page.goto('/')
    expect(await scriptOf(page)).toBe(`/${JSON.parse(JSON.parse(notice).notice).script}`)
    await expectWholeRoad(page)
    await expect.poll(() => heldFiles(page)).not.toContain(old)
  },
)

type Surroundings = {
  browser: Browser
  steps: { logger: Logger }
  onTestFinished: (end: () => void) => void
}

/** Opens a page that holds the usual build, which has no update key. Its server takes the build from this folder. */
async function openUnsigned(root: string, { browser, steps, onTestFinished }: Surroundings): Promise<Page> {
  await deploy(usual, root)
  const server = await startServer({ OUT_DIR: root })
  onTestFinished(server.stop)
  const page = await browser.newPage({ baseURL: server.address, logger: steps.logger })
  page.setDefaultTimeout(PATIENCE)
  onTestFinished(() => page.context().close())
  await openFirstTime(page)
  await untilHeld(page)
  return page
}

journey(
  'without an update key the next start uses a new build, and one that cannot start gives way to another',
  // The address is asked for only because the new build has been made by then.
  async ({ browser, steps, address: _, onTestFinished }) => {
    const root = join(folder, 'unsigned')
    const page = await openUnsigned(root, { browser, steps, onTestFinished })
    const scriptAtNextStart = async () => {
      await page.reload()
      return scriptOf(page)
    }

    const first = await scriptOf(page)
    await deploy(next, root)
    await renewWorker(page)
    await expect.poll(async () => (await keptBuilds(page)).length).toBe(2)
    expect(await scriptAtNextStart()).not.toBe(first)
    await expect(signInButton(page)).toBeVisible()

    // The build that runs now waits for a signed notice. It will not start any more, and so could never read one.
    await page.addInitScript(() => Object.assign(navigator.locks, { request: () => new Promise(() => {}) }))
    expect(await scriptAtNextStart()).not.toBe(first)
    await deploy(usual, root)
    expect(await stateOfNewerWorker(page)).toBe('installed')
    await expect
      .poll(async () => {
        await page.goto('about:blank')
        await page.goto('/')
        return scriptOf(page)
      })
      .toBe(first)

    // After some good starts this one cannot start either, and its driver only reloads the page.
    await page.evaluate(async () => (await caches.open('notes')).put('silent starts', Response.json(0)))
    await deploy(next, root)
    expect(await stateOfNewerWorker(page)).toBe('installed')
    await endWorkers(page)
    await expect.poll(() => scriptAtNextStart()).not.toBe(first)
  },
)

journey(
  'a build that is never at rest after its splash gives way to a repaired one',
  async ({ browser, steps, address: _, onTestFinished }) => {
    const root = join(folder, 'restless')
    const page = await openUnsigned(root, { browser, steps, onTestFinished })
    const first = await scriptOf(page)
    await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }))
    await page.reload()
    await deploy(next, root)
    await renewWorker(page)
    await expect
      .poll(async () => {
        await page.reload()
        await expect(signInButton(page)).toBeVisible()
        return scriptOf(page)
      })
      .not.toBe(first)
  },
)

journey('a phone that could not get its service worker at first has one soon', async ({ phone }) => {
  // Not the journey's own page, in which each error counts as a fault.
  const page = await phone.newPage()
  let losses = 0
  await phone.route(/serviceWorker\.js/, route => {
    losses++
    return route.abort()
  })
  await openFirstTime(page)
  // Twice at the start, and once when the page is idle. After that it must ask again.
  await expect.poll(() => losses).toBeGreaterThan(2)
  await phone.unrouteAll()
  await expect.poll(() => page.evaluate(() => !!navigator.serviceWorker.controller)).toBe(true)
})

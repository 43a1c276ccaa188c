/*
 * Runs the same job for each service in half a screen and checks it for the eye and for the ear.
 * One helper records the texts put into live regions, the other tests whether the name of a place
 * is uncovered. The recording has to be set up before the application loads.
 */
import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { services } from './services'

/** Collects what a screen reader is given to say. */
async function listen(page: Page): Promise<() => Promise<string>> {
  // The script runs before those of the page, and again after each navigation, which starts an
  // empty list.
  await page.addInitScript(() => {
    const heard: (string | null)[] = []
    Object.assign(window, { heard })
    const { attachShadow } = Element.prototype
    // An observer of the document does not see into shadow roots. So each root gets its own
    // observer at the moment it is created.
    Element.prototype.attachShadow = function (init) {
      const root = attachShadow.call(this, init)
      const observer = new MutationObserver(changes => {
        for (const { addedNodes, target } of changes)
          if (target instanceof Element && target.ariaLive)
            heard.push(...[...addedNodes].map(({ textContent }) => textContent))
      })
      observer.observe(root, { childList: true, subtree: true })
      return root
    }
  })
  return () => page.evaluate(() => (window as unknown as { heard: string[] }).heard.join('\n'))
}

/** Half of the screen. The other half shows the application that guides the driver. */
const HALF = { width: 390, height: 410 }

/** Waits until one of the texts that name the place can be read from its first letter to its last. */
async function expectReadable(page: Page, place: string): Promise<void> {
  // Runs in the page, so it can use nothing from outside. A text that wraps has one rectangle per
  // line, and each is probed near its left end, in its middle and near its right end. Where
  // something covers the text or cuts it off, the probe finds another element.
  const isReadable = (text: Element) => {
    const range = document.createRange()
    range.selectNodeContents(text)
    return [...range.getClientRects()].every(({ left, right, top, bottom }) =>
      [left + 1, (left + right) / 2, right - 1].every(
        x => document.elementFromPoint(x, (top + bottom) / 2) === text,
      ),
    )
  }
  const texts = page.getByText(place).filter({ visible: true })
  await expect
    .poll(async () =>
      (await Promise.all((await texts.all()).map(text => text.evaluate(isReadable)))).includes(true),
    )
    .toBe(true)
}

journey.for(services)(
  'in half a screen the driver can read where a $name job leads, and a screen reader says it',
  async (service, { page, desk }) => {
    const hear = await listen(page)
    // The lines may come in any order. Each pattern is matched against everything heard so far,
    // one announcement per line.
    const expectToHear = (...lines: RegExp[]) =>
      Promise.all(lines.map(line => expect.poll(hear).toMatch(line)))
    await service.startWork(page, desk)
    await page.setViewportSize(HALF)
    await service.request(desk)
    await expectToHear(/^New \w+ Request$/m, /^Fare USD \d+\.\d\d$/m, /^Distance \d+\.\d\d km$/m)
    await expectReadable(page, 'Grand Street')
    await service.accept(page)
    await expectToHear(/^Pick ?up\b.* Grand Street/m)
    await expectReadable(page, 'Grand Street')
    await service.pickUp(page, desk)
    await expectToHear(/^(Drop off|Deliver)\b.* Dove Street/m)
    await expectReadable(page, 'Dove Street')
  },
)

import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { services } from './services'

/** What a screen reader is given to say. */
async function listen(page: Page): Promise<() => Promise<string>> {
  await page.addInitScript(() => {
    const heard: (string | null)[] = []
    Object.assign(window, { heard })
    const { attachShadow } = Element.prototype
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

journey.for(services)(
  'a driver who listens to his phone hears of a $name request and of where the job stands',
  async (service, { page, desk }) => {
    const hear = await listen(page)
    const expectToHear = (...lines: RegExp[]) =>
      Promise.all(lines.map(line => expect.poll(hear).toMatch(line)))
    await service.startWork(page, desk)
    await service.request(desk)
    await expectToHear(/^New \w+ Request$/m, /^Fare USD \d+\.\d\d$/m, /^Distance \d+\.\d\d km$/m)
    await service.accept(page)
    await expectToHear(/^Pick ?up\b.* Grand Street/m)
    await service.pickUp(page, desk)
    await expectToHear(/^(Drop off|Deliver)\b.* Dove Street/m)
  },
)

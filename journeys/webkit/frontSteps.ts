import type { Page } from 'playwright'
import { LOSE, RENEW } from './frontServer'

/** Tells the front server something, and gives the number that it answers. */
const tell = (page: Page, ...call: [address: string, body?: string]) =>
  page.evaluate(
    async ([address, body]) => Number(await (await fetch(address, { method: 'POST', body })).text()),
    call,
  )

/** Has the network lose the files whose address contains this. Gives how many were lost so far. */
export const lose = (page: Page, part: string) => tell(page, LOSE, part)

/** Has the next start find a newer service worker. */
export const renewWorker = (page: Page) => tell(page, RENEW)

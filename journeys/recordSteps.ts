import type { Locator, Page } from 'playwright'
import { expect } from './journey'

type Fiber = {
  return?: Fiber
  memoizedProps?: { navigation?: { navigate(name: string, params: object): void } }
}

/** Notes how the application signs its calls, and gives back the way to read the driver's last past job as it would. */
export function followHistory(page: Page, path: string): () => Promise<object> {
  let headers: Record<string, string> = {}
  page.on('request', request => {
    if (request.url().includes('/active_trip')) headers = request.headers()
  })
  return async () => {
    const params = { user_id: 1, start: 0, limit: 10 }
    const reply = await page.request.get(`/api/v3.2/${path}/history`, { headers, params })
    return (await reply.json()).data.history[0]
  }
}

/** Opens a past job from the online home, with a row of the history as the summaries hand it over. */
export async function openPastJob(page: Page, route: string, tripHistoryModel: object): Promise<void> {
  await page.getByRole('button', { name: 'Offline', exact: true }).evaluate(
    (element, [name, params]) => {
      let fiber = Object.entries(element).find(([key]) => key.startsWith('__reactFiber'))?.[1] as
        | Fiber
        | undefined
      while (fiber && !fiber.memoizedProps?.navigation) fiber = fiber.return
      fiber?.memoizedProps?.navigation?.navigate(name, params)
    },
    [route, { model: { tripHistoryModel } }] as const,
  )
  await expect(page.getByRole('heading', { name: 'RECEIPT' })).toBeVisible()
}

/** The amounts that are listed there, by their labels. */
export async function amountsIn(place: Page | Locator): Promise<Record<string, string>> {
  const rows = await place.getByRole('listitem').filter({ hasText: 'USD' }).allTextContents()
  return Object.fromEntries(rows.map(row => row.split(/(?=USD)/)))
}

/** Waits until the picture of the road has come from the server. */
export const expectRoadPicture = (page: Page) =>
  expect(page.locator('img[src*="/pictures/paths/"]')).toHaveJSProperty('naturalWidth', 640)

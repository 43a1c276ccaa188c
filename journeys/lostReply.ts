import type { Page, Route } from 'playwright'

/** The server hears the call and acts on it; the phone hears nothing. */
export async function loseReply(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

/** The server hears the call and acts on it; the phone waits for ever. Readings go through. */
export async function keepReply(route: Route): Promise<void> {
  if (route.request().method() === 'GET') return route.fallback()
  await route.fetch()
}

/** Loses the reply to the next call of this path that changes something. */
export async function loseNextReply(page: Page, path: RegExp): Promise<void> {
  let isLost = false
  const lose = async (route: Route) => {
    if (isLost || route.request().method() === 'GET') return route.fallback()
    isLost = true
    await loseReply(route)
    await page.unroute(path, lose)
  }
  await page.route(path, lose)
}

/** Holds the calls of a path on their way, until the function that it gives is called. */
export async function holdCalls(page: Page, path: string): Promise<() => void> {
  let release = () => {}
  const released = new Promise<void>(resolve => {
    release = resolve
  })
  await page.route(`**/${path}*`, route => released.then(() => route.continue()))
  return release
}

/** What a phone needs no network for: it knows where it is, and holds the build. */
const OWN = /simulated_position|\/assets\//

/**
 * The phone has no network, as in a garage. What this gives brings it back. The live link stands silent until phone or
 * broker give it up, as it does on a road.
 */
export async function loseNetwork(page: Page): Promise<() => Promise<void>> {
  const phone = page.context()
  async function answer(route: Route): Promise<void> {
    const response = await phone.request.get(route.request().url())
    // The network may be back by then, and the browser answers it itself.
    await route.fulfill({ response }).catch(() => {})
  }
  await page.route(OWN, answer)
  await phone.setOffline(true)
  return async () => {
    await phone.setOffline(false)
    await page.unroute(OWN, answer)
  }
}

/** The phone says by itself that the driver comes near. */
const NO_PRESS = /(trip|parcel|cargo)_status=4\b/

/**
 * The server hears the next call of this path by which the driver changes something. Its reply is lost, and so is whatever
 * the phone asks for so many milliseconds, though it believes that it has a network.
 */
export async function enterDeadSpot(page: Page, path: RegExp, time: number): Promise<void> {
  const calls = /\/api\/v3/
  let isIn = false
  const lose = async (route: Route) => {
    const request = route.request()
    if (isIn) return route.abort()
    const url = request.url()
    if (request.method() === 'GET' || !path.test(url) || NO_PRESS.test(url)) return route.fallback()
    isIn = true
    // The journey may be over by then.
    setTimeout(() => page.unroute(calls, lose).catch(() => {}), time)
    await loseReply(route)
  }
  await page.route(calls, lose)
}

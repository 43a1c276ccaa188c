import type { Page, Route } from 'playwright'

/** The server acts on the call, but its reply is lost. */
export async function loseReply(route: Route): Promise<void> {
  await route.fetch()
  await route.abort()
}

/** The server acts on the call, but the phone waits for the reply for ever. Calls that only read go through. */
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

/**
 * The next call of this path that changes something never arrives, and gets no answer. Resolves once the phone has sent it.
 */
export function stopNextCall(page: Page, path: RegExp): Promise<void> {
  let isStopped = false
  return new Promise(resolve =>
    page.route(path, route => {
      if (isStopped || route.request().method() === 'GET') return route.fallback()
      isStopped = true
      resolve()
    }),
  )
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

/** What works without a network: the phone knows its position, and holds the files of the build. */
const OWN = /simulated_position|\/assets\//

/**
 * Takes the phone's network away, as in a garage. The function that this gives brings it back. The live link does not
 * close, but stays silent until the phone or the broker gives it up, as on a real road.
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

/** The call by which the phone itself tells that the driver is near the pickup. The driver presses nothing. */
const NO_PRESS = /(?<!delivery)_status=4\b|delivery_status=5\b/

/**
 * The server acts on the next call of this path by which the driver changes something, but the reply is lost. For so
 * many milliseconds no other call gets through either, though the phone believes that it has a network.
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

/**
 * Holds the next call of this path that changes something on its way. `act` hands it to the server, `answer` its answer
 * to the phone, and `fail` an error of something in between.
 */
export function delayNextCall(page: Page, path: RegExp) {
  let hold = (_route: Route) => {}
  const held = new Promise<Route>(resolve => {
    hold = resolve
  })
  let reply: Awaited<ReturnType<Route['fetch']>> | undefined
  async function act(): Promise<void> {
    reply ??= await (await held).fetch()
  }
  let isHeld = false
  page.route(path, route => {
    const request = route.request()
    if (isHeld || request.method() === 'GET' || NO_PRESS.test(request.url())) return route.fallback()
    isHeld = true
    hold(route)
  })
  return {
    sent: held.then(() => {}),
    act,
    async answer(): Promise<void> {
      await act()
      // The phone may have given the call up.
      await (await held).fulfill({ response: reply }).catch(() => {})
    },
    fail: async (status: number) => (await held).fulfill({ status }).catch(() => {}),
  }
}

/** The server acts on the next call of this path that changes something, and answers it, only after so many milliseconds. */
export function actLate(page: Page, path: RegExp, time: number): void {
  const { sent, answer } = delayNextCall(page, path)
  // The journey may be over by then.
  sent.then(() => setTimeout(() => answer().catch(() => {}), time))
}

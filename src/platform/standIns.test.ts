import { expect, onTestFinished, test } from 'vitest'

/** Takes a member away, as if the browser had never had it. */
function takeAway(owner: object, name: string): void {
  const own = Object.getOwnPropertyDescriptor(owner, name)
  if (!own) throw new Error(`The browser itself has no ${name}`)
  Reflect.deleteProperty(owner, name)
  onTestFinished(() => {
    Object.defineProperty(owner, name, own)
  })
}

const lendAnew = (run: string) => import(/* @vite-ignore */ `/src/platform/standIns.ts?${run}`)

function draw(style: string, parentStyle = ''): Element {
  document.body.innerHTML = `<div style="${parentStyle}"><p style="${style}">Text</p></div>`
  return document.querySelector('p') as Element
}

const seen = (style: string, parentStyle?: string) => {
  const element = draw(style, parentStyle)
  return [element.checkVisibility(), element.checkVisibility({ checkVisibilityCSS: true })]
}

/** Ends the signals one after the other, and tells what the joined one says after each step. */
function follow(reasons: string[], endedBefore: string[] = []) {
  const all = [...endedBefore, ...reasons].map(reason => ({ reason, end: new AbortController() }))
  for (const { reason, end } of all) if (endedBefore.includes(reason)) end.abort(reason)
  const joined = AbortSignal.any(all.map(({ end }) => end.signal))
  let heard = 0
  joined.addEventListener('abort', () => heard++)
  const states = [[joined.aborted, joined.reason, heard]]
  for (const { reason, end } of all) {
    end.abort(reason)
    states.push([joined.aborted, joined.reason, heard])
  }
  return states
}

async function readBack(response: Response) {
  return [response.status, response.headers.get('content-type'), await response.json()]
}

test.each<[string, object, string, () => unknown]>([
  [
    'joins signals',
    AbortSignal,
    'any',
    () => [follow([]), follow(['one', 'two']), follow(['late'], ['early', 'second'])],
  ],
  [
    'tells whether an element is seen',
    Element.prototype,
    'checkVisibility',
    () => [
      seen(''),
      seen('display: none'),
      seen('', 'display: none'),
      seen('', 'visibility: hidden'),
      seen('visibility: visible', 'visibility: hidden'),
      document.createElement('p').checkVisibility(),
    ],
  ],
  [
    'tells addresses from other texts',
    URL,
    'canParse',
    () => [
      URL.canParse('https://host.test/path'),
      URL.canParse('/path'),
      URL.canParse('/path', 'https://host.test'),
      URL.canParse(''),
      URL.canParse('https://'),
    ],
  ],
  [
    'counts the fields of a query',
    URLSearchParams.prototype,
    'size',
    () => ['', 'a=1', 'a=1&a=2&b'].map(query => new URLSearchParams(query).size),
  ],
  ['writes a reply in JSON', Response, 'json', () => readBack(Response.json({ id: 7, list: ['ü'] }))],
])('a browser that lacks it %s as the others do', async (_, owner, name, ask) => {
  const own = await ask()
  takeAway(owner, name)
  await lendAnew(name)
  expect(Object.hasOwn(owner, name)).toBe(true)
  expect(await ask()).toEqual(own)
})

test('a browser that knows the direction of a language under the earlier name tells it under both', async () => {
  const { prototype } = Intl.Locale as unknown as { prototype: { getTextInfo(): { direction: string } } }
  const { getTextInfo } = prototype
  takeAway(prototype, 'getTextInfo')
  Object.defineProperty(prototype, 'textInfo', { get: getTextInfo, configurable: true })
  onTestFinished(() => void Reflect.deleteProperty(prototype, 'textInfo'))
  await lendAnew('textInfo')
  const directionOf = (tag: string) => prototype.getTextInfo.call(new Intl.Locale(tag)).direction
  expect(['ar-EG', 'he', 'en-GB'].map(directionOf)).toEqual(['rtl', 'rtl', 'ltr'])
})

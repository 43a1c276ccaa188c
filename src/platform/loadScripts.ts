import { LONGEST_PAUSE, pauseBefore } from './pauses'

/** The files that the page has or has asked for. It has its first scripts from the beginning. */
const files = new Map<string, Promise<void>>()
for (const { src, href } of document.querySelectorAll<HTMLScriptElement & HTMLLinkElement>(
  'script[src], link[rel=modulepreload]',
))
  files.set(src || href, Promise.resolve())

/** How often the server has been unable to answer for a file, as during an update of its own. */
const outages = new Map<string, number>()

/**
 * Reads a file to its end, so that the browser has it. If the server refuses it, it is asked again only after a pause.
 */
async function fetchFile(address: string): Promise<void> {
  const reply = await fetch(address)
  await reply.arrayBuffer()
  // Some servers send the application's page in place of a file that they do not have.
  if (reply.ok && !reply.headers.get('Content-Type')?.includes('html')) return
  const repeats = outages.get(address) ?? 0
  if (reply.status >= 500) outages.set(address, repeats + 1)
  setTimeout(() => files.delete(address), reply.status >= 500 ? pauseBefore(repeats) : LONGEST_PAUSE)
  throw new Error(`The server does not give ${address}`)
}

function loadStyle(address: string): Promise<void> {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: address })
  document.head.append(link)
  return new Promise((resolve, reject) => {
    link.onload = () => resolve()
    link.onerror = () => {
      link.remove()
      reject(new TypeError(`Not loaded: ${address}`))
    }
  })
}

function hold(file: string): Promise<void> {
  const address = new URL(file, document.baseURI).href
  let holding = files.get(address)
  if (!holding) {
    holding = (file.endsWith('.css') ? loadStyle : fetchFile)(address)
    files.set(address, holding)
    // Without a network, browsers report this type of error. Then the file may be there a moment later.
    holding.catch(error => error instanceof TypeError && files.delete(address))
  }
  return holding
}

/** The parts of the application that are on their way. */
const loading = new Set<Promise<unknown>>()

/** Resolves once no part of the application is on its way. */
export async function untilAllLoaded(): Promise<void> {
  while (loading.size > 0) await Promise.allSettled(loading)
}

/**
 * Loads a part of the application by its `import()`, once the page has all files that it needs. Until the page reloads, many
 * browsers remember that a script did not load, as in a dead spot. So the browser itself must never find one missing.
 */
export async function loadScripts<Part>(load: () => Promise<Part>, names: readonly string[]): Promise<Part> {
  const part = Promise.all(names.map(hold)).then(load)
  loading.add(part)
  try {
    return await part
  } finally {
    loading.delete(part)
  }
}

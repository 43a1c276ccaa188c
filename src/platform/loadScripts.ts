/** Milliseconds until the server is asked again for a file that it did not have. */
const PAUSE = 30_000

/** The files that the page has or has asked for. It has its first scripts from the beginning. */
const files = new Map<string, Promise<void>>()
for (const { src, href } of document.querySelectorAll<HTMLScriptElement & HTMLLinkElement>(
  'script[src], link[rel=modulepreload]',
))
  files.set(src || href, Promise.resolve())

/** Reads a file to its end, so that the browser has it. */
async function fetchFile(address: string): Promise<void> {
  const reply = await fetch(address)
  await reply.arrayBuffer()
  // Some servers send the application's page in place of a file that they do not have.
  if (reply.ok && !reply.headers.get('Content-Type')?.includes('html')) return
  setTimeout(() => files.delete(address), PAUSE)
  throw new Error(`The server has no ${address}`)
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

/**
 * Loads a part of the application by its `import()`, once the page has all files that it needs. Until the page reloads, many
 * browsers remember that a script did not load, as in a dead spot. So the browser itself must never find one missing.
 */
export async function loadScripts<Part>(load: () => Promise<Part>, names: readonly string[]): Promise<Part> {
  await Promise.all(names.map(hold))
  return load()
}

import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { canRun, findOnPath } from './chromium.mjs'

/** Debian's packages with WebKit, a driver for it, and a screen that nobody sees. They need no recommended ones. */
export const WEBKIT_PACKAGES = 'webkit2gtk-driver xvfb'

const LIBRARIES = '/usr/lib'

/**
 * The small browser that comes with the driver. It lies in a folder that is named after the machine and the version.
 * @returns {string | undefined}
 */
function findBrowser() {
  try {
    const folders = readdirSync(LIBRARIES).filter(name => name.endsWith('-linux-gnu'))
    const places = folders.flatMap(folder =>
      readdirSync(join(LIBRARIES, folder))
        .filter(name => name.startsWith('webkit2gtk-'))
        .map(name => join(LIBRARIES, folder, name, 'MiniBrowser')),
    )
    return places.toSorted().findLast(canRun)
  } catch {
    // This is no Debian.
  }
}

/** WebKit, the browser of all iPhones, or `undefined` if a part of it is missing. */
export function findWebKit() {
  const [browser, driver, screen] = [findBrowser(), findOnPath('WebKitWebDriver'), findOnPath('Xvfb')]
  return browser && driver && screen ? { browser, driver, screen } : undefined
}

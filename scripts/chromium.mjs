import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** @param {string} file */
export function canRun(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** @param {string[]} names */
export function findOnPath(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(canRun)
}

/** @param {string[]} names */
const findProgram = names => process.env.CHROMIUM || findOnPath(...names)

/**
 * The whole browser, for tests that need a window or a hidden page: the one that CHROMIUM names, else one on the PATH.
 */
export const findChromium = () => findProgram(NAMES)

/**
 * How to start the browser without windows. If the smaller program for that is installed, it is used and saves a
 * quarter of the processor time. It never reports a page as hidden, so tests of that need `findChromium`. The option
 * keeps the browser from rounding the widths of letters.
 */
export const quickChromium = {
  executablePath: findProgram(['chromium-headless-shell', ...NAMES]),
  args: ['--font-render-hinting=none'],
}

/**
 * Keeps the browser from compiling scripts to machine code and from using more threads. Most tests have a page open
 * only for a short time, so that would cost more than it saves. A random day is longer, but it measures the memory of
 * its page, and the machine code would look like memory that the application does not free.
 */
export const FOR_SHORT_PAGES = '--js-flags=--single-threaded,--no-opt,--no-maglev,--no-sparkplug'

/** The same browser with the option for short pages. */
export const testChromium = { ...quickChromium, args: [...quickChromium.args, FOR_SHORT_PAGES] }

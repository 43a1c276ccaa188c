import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** @param {string} file */
function canRun(file) {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** @param {string[]} names */
function findProgram(names) {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap(name => folders.map(folder => join(folder, name))).find(canRun)
}

/** The browser for the tests: the one that CHROMIUM names, else the first on the PATH. */
export const findChromium = () => findProgram(NAMES)

/**
 * How to start the browser without windows, with the smaller program for that if it is installed. This saves a quarter
 * of the processor time, but pages are never hidden. The option stops it from rounding the widths of letters.
 */
export const quickChromium = {
  executablePath: findProgram(['chromium-headless-shell', ...NAMES]),
  args: ['--font-render-hinting=none'],
}

/**
 * The pages of tests are open only for a short time. It costs more than it saves if V8 makes machine code of their
 * scripts, and works in other threads. A random day is longer, but it weighs its page, and machine code would seem to be
 * something that the page keeps.
 */
export const FOR_SHORT_PAGES = '--js-flags=--single-threaded,--no-opt,--no-maglev,--no-sparkplug'

/** The same browser with the option for short pages. */
export const testChromium = { ...quickChromium, args: [...quickChromium.args, FOR_SHORT_PAGES] }

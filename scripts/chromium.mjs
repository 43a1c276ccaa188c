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
 * How to start the same without windows, where it is installed: it saves a quarter of the processor time, but hides no
 * page. Left alone, it rounds the widths of letters.
 */
export const quickChromium = {
  executablePath: findProgram(['chromium-headless-shell', ...NAMES]),
  args: ['--font-render-hinting=none'],
}

/** The pages of tests close before they would gain by what V8 compiles and cleans up beside them. */
export const FOR_SHORT_PAGES = '--js-flags=--single-threaded,--no-opt,--no-maglev'

/** The same for tests. */
export const testChromium = { ...quickChromium, args: [...quickChromium.args, FOR_SHORT_PAGES] }

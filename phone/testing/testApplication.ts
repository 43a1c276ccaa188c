/*
 * Mounts a small application into the browser's document, then polls the DOM until each part is
 * there and measures it.
 */
import { createElement } from 'react'
import { AppRegistry, Modal, Text, View } from 'react-native'

export { Dimensions, I18nManager } from 'react-native'

/** Two texts in a row, and a modal. */
const Application = () =>
  createElement(
    View,
    { style: { flexDirection: 'row' } },
    createElement(Text, { style: { marginStart: 20 } }, 'first'),
    createElement(Text, null, 'second'),
    createElement(Modal, { transparent: true }, createElement(Text, null, 'above')),
  )

/** For tests: runs this application, and returns where its parts are on the screen. */
export async function run() {
  const rootTag = document.createElement('div')
  // A detached element has no layout and `document.querySelectorAll` would miss it, so this comes
  // before the lookups.
  document.body.append(rootTag)
  AppRegistry.registerComponent('test', () => Application)
  AppRegistry.runApplication('test', { rootTag })
  // Searches the whole document, not just `rootTag`, and takes the first element whose entire text
  // equals `text`.
  const find = async (selector: string, text: string): Promise<DOMRect> => {
    const element = [...document.querySelectorAll(selector)].find(one => one.textContent === text)
    if (element) return element.getBoundingClientRect()
    // The elements may not be rendered yet when `runApplication` returns, so it looks again in the
    // next frame, without a limit.
    await new Promise(requestAnimationFrame)
    return find(selector, text)
  }
  return {
    first: await find('div[dir=auto]', 'first'),
    second: await find('div[dir=auto]', 'second'),
    modal: await find('[role=dialog]', 'above'),
  }
}

/*
 * Builds an alert from plain DOM nodes in a modal `<dialog>` and keeps it there until a button or
 * a permitted dismissal removes it. `showOrWait` is the centre: it runs once at the start, again
 * whenever the cover changes, and again when the dialog closes while still in the page. `close`
 * ends this cycle, so both the buttons and `dismiss` go through it before they call back into the
 * application.
 */
import type { AlertButton, AlertStatic } from 'react-native'
import { takePressesForAlert } from './backPress'
import { isCovered, onCoverChange } from './cover'
import { listenToHardwareBack } from './hardwareBack'

const STYLE = `
  .phone-alert { box-sizing: border-box; width: min(312px, 100vw - 48px); max-height: 80dvh; padding: 0; border: 0;
    border-radius: 16px; color: #1c1b1f; background: #fff; font-size: 16px; line-height: 1.5; overflow-wrap: anywhere }
  .phone-alert::backdrop { background: #0007 }
  /* A long text scrolls between the title and the buttons, which stay. Its lower edge is dark while there is more. */
  .phone-alert section { box-sizing: border-box; display: flex; flex-direction: column; max-height: 80dvh; padding: 24px }
  .phone-alert h2 { margin: 0 0 12px; font-size: 20px; font-weight: 600 }
  .phone-alert p { margin: 0; overflow: auto; white-space: pre-line;
    background: linear-gradient(#fff, #fff) bottom / 100% 16px no-repeat local,
      linear-gradient(#0000, #0003) bottom / 100% 16px no-repeat }
  .phone-alert div { display: flex; flex-wrap: wrap; justify-content: end; gap: 8px; margin-top: 20px }
  .phone-alert button { min-height: 44px; padding: 0 12px; border: 0; border-radius: 8px; color: var(--primary, #1a56c4);
    background: none; font: inherit; font-weight: 600; cursor: pointer }
  .phone-alert :is(h2, button) { font-family: var(--semibold) }
  .phone-alert button:focus-visible { outline: 2px solid }
  .phone-alert button[data-style=destructive] { color: #b3261e }
`

/**
 * Gives each alert its own ids, such as `phone-alert-1-title`, so that two alerts in the page do
 * not share their labels.
 */
let count = 0

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, text = '', ...children: Node[]) {
  const node = document.createElement(tag)
  node.append(text, ...children)
  return node
}

/**
 * The phone's own alert, above everything else. It does not use React, so that it still works when the application's
 * views have failed, and can report that.
 */
export const Alert: Pick<AlertStatic, 'alert'> = {
  alert(title, message = '', buttons = [], { cancelable = false, onDismiss } = {}) {
    const id = `phone-alert-${++count}`
    const heading = element('h2', title)
    heading.id = `${id}-title`
    const text = element('p', message)
    text.id = `${id}-message`
    const content = element('section', '', element('style', STYLE), heading, text)
    const dialog = element('dialog', '', content)
    dialog.className = 'phone-alert'
    dialog.role = 'alertdialog'
    dialog.setAttribute('closedby', 'none')
    // An alert without a title is named by its message, since the empty heading is hidden.
    dialog.setAttribute('aria-labelledby', title ? heading.id : text.id)
    dialog.setAttribute('aria-describedby', text.id)
    heading.hidden = !title

    // Serves both the back button and a click beside the alert. If the alert is not cancelable,
    // the press is still taken but does nothing.
    const dismiss = () => {
      if (!cancelable) return
      close()
      onDismiss?.()
    }
    listenToHardwareBack()
    let release = () => {}
    const showOrWait = () => {
      // The old hold on the back button is given up first, so repeated calls never leave two.
      // While covered, the alert takes no presses.
      release()
      release = isCovered() ? () => {} : takePressesForAlert(dismiss)
      if (isCovered()) dialog.close()
      else if (!dialog.open) dialog.showModal()
    }
    const stopWaiting = onCoverChange(showOrWait)
    const close = () => {
      stopWaiting()
      release()
      dialog.close()
      dialog.remove()
    }
    const toButton = ({ text: label = 'OK', onPress, style = 'default' }: AlertButton) => {
      const button = element('button', label)
      button.type = 'button'
      button.dataset.style = style
      // The alert is gone before `onPress` runs, so a handler that opens another alert or throws
      // leaves nothing behind.
      button.onclick = () => {
        close()
        ;(onPress as (() => void) | undefined)?.()
      }
      return button
    }
    // Without buttons, one empty entry becomes a single "OK" that only closes.
    content.append(element('div', '', ...(buttons.length > 0 ? buttons : [{}]).map(toButton)))
    dialog.onclick = ({ target }) => {
      // The section fills the dialog, which has no padding, so only a click on the backdrop has
      // the dialog itself as its target.
      if (target === dialog) dismiss()
    }
    // The browser itself may close the dialog. Then it opens again.
    dialog.onclose = () => {
      // The close event arrives later than the call. After `close` the dialog has already left the
      // page, so it stays shut.
      if (dialog.isConnected) showOrWait()
    }
    document.body.append(dialog)
    showOrWait()
  },
}

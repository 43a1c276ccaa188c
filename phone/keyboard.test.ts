import { afterAll, expect, test, vi } from 'vitest'
import { stayAboveKeyboard } from './keyboard'

const KEYBOARD = 300

/** The part of the page that an iPhone's driver sees. */
const seen = Object.assign(new EventTarget(), { height: innerHeight, scale: 1 })
vi.spyOn(window, 'visualViewport', 'get').mockReturnValue(seen as VisualViewport)

function show(change: Partial<typeof seen>): void {
  Object.assign(seen, change)
  seen.dispatchEvent(new Event('resize'))
}

const heightOf = (element: Element) => Math.round(element.getBoundingClientRect().height)

afterAll(() => {
  document.documentElement.removeAttribute('style')
  document.body.removeAttribute('style')
  document.body.replaceChildren()
})

test('the application ends above the keyboard while the driver types, and only then', async () => {
  document.documentElement.style.cssText = 'height: 100%; overflow: hidden'
  document.body.style.cssText = 'height: 100%; min-height: 0; margin: 0; overflow: auto'
  document.body.innerHTML = `<div style="height: ${innerHeight - 50}px"></div><input><button>Save</button>`
  const [field, button] = document.querySelectorAll<HTMLElement>('input, button')
  const height = () => heightOf(document.body)
  stayAboveKeyboard()

  field?.focus()
  show({ height: innerHeight - KEYBOARD })
  await expect.poll(height).toBe(innerHeight - KEYBOARD)
  await expect.poll(() => field?.getBoundingClientRect().bottom).toBeLessThanOrEqual(innerHeight - KEYBOARD)

  show({ scale: 2, height: innerHeight / 2 })
  await expect.poll(height).toBe(innerHeight)
  show({ scale: 1, height: innerHeight - KEYBOARD })
  await expect.poll(height).toBe(innerHeight - KEYBOARD)

  // An iPhone may go on reporting the keyboard after it has closed.
  button?.focus()
  await expect.poll(height).toBe(innerHeight)
})

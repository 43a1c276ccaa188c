import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Snackbar } from './Snackbar'
import { showErrorToast } from './toasts'

vi.mock('#/platform/device', async importOriginal => {
  const original = await importOriginal<typeof import('#/platform/device')>()
  original.device.isCalm = true
  return original
})

test('a message fades in without moving if the driver wants less motion', async () => {
  // On a busy machine the animation could be over before the test looks at it.
  document.body.insertAdjacentHTML('beforeend', '<style>* { animation-play-state: paused!important }</style>')
  await render(<Snackbar />)
  showErrorToast('No card')
  const notice = page.getByRole('alert')
  await expect.element(notice).toBeInTheDocument()
  const [fading] = notice.element().getAnimations()
  const effect = fading?.effect as KeyframeEffect
  expect(effect.getTiming().duration).toBeGreaterThan(200)
  expect(effect.getKeyframes().map(({ opacity, transform }) => [opacity, transform])).toEqual([
    ['0', undefined],
    ['1', undefined],
  ])
})

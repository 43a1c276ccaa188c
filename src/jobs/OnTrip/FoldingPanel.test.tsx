import { Text, View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WHOLLY } from '#/testing/wholly'
import { FoldingPanel } from './FoldingPanel'
import { WaitCounter } from './WaitCounter'
import { WayFrame } from './WayFrame'

afterEach(() => page.viewport(390, 844))

const draw = (counter?: string) => (
  <View style={{ height: '100%', justifyContent: 'flex-end' }}>
    <FoldingPanel
      isOpen
      onToggle={() => {}}
      duration={0}
      summary={<Text>Waiting for rider</Text>}
      counter={counter && <Text>{counter}</Text>}
      details={<View role="img" aria-label="Details" style={{ height: 900 }} />}
    >
      <View aria-label="Rider" role="img" style={{ height: 130 }} />
    </FoldingPanel>
  </View>
)

test('what is always in reach stays so when the phone is turned, and whatever is counted', async () => {
  document.body.style.cssText = 'height: 100vh; margin: 0'
  const screen = await render(draw(), { baseElement: document.body })
  screen.container.style.height = '100%'
  const rider = page.getByRole('img', { name: 'Rider' })
  const summary = page.getByText('Waiting for rider')
  await expect.element(rider).toBeInViewport({ ratio: 1 })

  await page.viewport(844, 390)
  await expect.element(rider).toBeInViewport({ ratio: 1 })
  await expect.element(summary).toBeInViewport({ ratio: 1 })

  await page.viewport(390, 844)
  const { y } = summary.element().getBoundingClientRect()
  await screen.rerender(draw('00:12'))
  await expect.element(page.getByText('00:12')).toBeInTheDocument()
  expect(summary.element().getBoundingClientRect().y).toBe(y)
})

test('the panel folds from the height that shows, so that the button below moves at once', async () => {
  await render(draw(), { baseElement: document.body })
  let folding = page.getByRole('img', { name: 'Details' }).element()
  while (folding.parentElement && getComputedStyle(folding).maxHeight === 'none')
    folding = folding.parentElement
  const limit = () => Number.parseFloat(getComputedStyle(folding).maxHeight)
  await expect.poll(() => Math.abs(limit() - folding.clientHeight)).toBeLessThan(1)
})

test('in the lower half of a small phone the waiting time is read and pressed', async () => {
  await page.viewport(360, 360)
  document.body.style.cssText = 'height: 100vh; margin: 0'
  const onPress = vi.fn()
  const screen = await render(
    <WayFrame
      title="Drop off"
      address="Central Station, 654 Dove Street, Larkhaven"
      map={null}
      buttons={null}
      duration={0}
      summary={null}
      counter={<WaitCounter readSeconds={() => 65} icon="stop" onPress={onPress} />}
      details={null}
    >
      <View style={{ height: 150 }} />
    </WayFrame>,
    { baseElement: document.body },
  )
  screen.container.style.cssText = 'display: flex; height: 100%'
  await expect.element(page.getByText('01:05')).toBeInViewport(WHOLLY)
  await page.getByRole('button', { name: '01:05' }).click()
  expect(onPress).toHaveBeenCalledOnce()
})

/*
 * Checks in a real browser how the folding panel shares out the height of the screen, since the
 * results depend on real layout. The first two tests draw the panel alone through `draw`; the last
 * one draws it as part of `WayFrame`, with a menu and a wait counter over the map. Each test may
 * change the viewport, which is put back afterwards.
 */
import { Text, View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WHOLLY } from '#/testing/wholly'
import { MapMenu } from '#/ui/buttons/MapMenu'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { FoldingPanel } from './FoldingPanel'
import { WaitCounter } from './WaitCounter'
import { WayFrame } from './WayFrame'

afterEach(() => page.viewport(390, 844))

/**
 * The details are taller than any viewport used here, so they always have to give way. A duration
 * of 0 keeps a running transition out of the measurements.
 */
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

test('the rider stays visible on a turned phone, and the counter does not move the panel', async () => {
  // The percentage heights inside `draw` need a body and a container of a definite height.
  document.body.style.cssText = 'height: 100vh; margin: 0'
  const screen = await render(draw(), { baseElement: document.body })
  screen.container.style.height = '100%'
  const rider = page.getByRole('img', { name: 'Rider' })
  const summary = page.getByText('Waiting for rider')
  await expect.element(rider).toBeInViewport({ ratio: 1 })

  // Only 390 units of height are left for the rider, the strip and 900 units of details.
  await page.viewport(844, 390)
  await expect.element(rider).toBeInViewport({ ratio: 1 })
  await expect.element(summary).toBeInViewport({ ratio: 1 })

  await page.viewport(390, 844)
  // Measured before the counter exists, to be compared once it is shown.
  const { y } = summary.element().getBoundingClientRect()
  await screen.rerender(draw('00:12'))
  await expect.element(page.getByText('00:12')).toBeInTheDocument()
  expect(summary.element().getBoundingClientRect().y).toBe(y)
})

test('the panel folds from the height that it has on the screen, so that the main button moves at once', async () => {
  await render(draw(), { baseElement: document.body })
  let folding = page.getByRole('img', { name: 'Details' }).element()
  // Climbs from the details to the nearest ancestor with a height limit, which is the part that
  // folds. The panel around it has a limit as well, but further up.
  while (folding.parentElement && getComputedStyle(folding).maxHeight === 'none')
    folding = folding.parentElement
  const limit = () => Number.parseFloat(getComputedStyle(folding).maxHeight)
  // The limit is right only after the panel has measured its fixed part, hence the polling. With a
  // strip of 52, a line of 1 and a rider of 130, it is 0.8 * 844 - 183 = 492.2, while
  // `clientHeight` is a whole number, hence the tolerance.
  await expect.poll(() => Math.abs(limit() - folding.clientHeight)).toBeLessThan(1)
})

test('less than half a screen still shows the address, the waiting time, the tolls and the next step', async () => {
  await page.viewport(390, 300)
  document.body.style.cssText = 'height: 100vh; margin: 0'
  const press = vi.fn()
  // Each press is recorded under its label, so that one mock tells the buttons apart.
  const entry = (label: string) => ({ label, icon: {}, onPress: () => press(label) })
  const bar = (name: string, height: number) => <View role="img" aria-label={name} style={{ height }} />
  const screen = await render(
    <>
      <WayFrame
        title="Drop off"
        address="Central Station, 654 Dove Street, Larkhaven"
        map={null}
        buttons={<MapMenu {...entry('Tolls')} end={84} bottom={16} entries={['View', 'Add'].map(entry)} />}
        duration={0}
        summary={<Text>5 min</Text>}
        counter={<WaitCounter readSeconds={() => 65} icon="stop" onPress={() => press('Wait')} />}
        customer={bar('Rider', 82)}
        details={null}
      >
        {bar('Step', 58)}
      </WayFrame>
      <BottomAlertDialog onRef={BottomAlertDialog.register} />
    </>,
    { baseElement: document.body },
  )
  screen.container.style.cssText = 'display: flex; height: 100%'
  await expect.element(page.getByText('Central Station')).toBeInViewport(WHOLLY)
  await expect.element(page.getByRole('img', { name: 'Step' })).toBeInViewport(WHOLLY)
  // The position is checked before the click, because a click may itself scroll the button into
  // view.
  const pressWholly = async (name: string) => {
    const wanted = page.getByRole('button', { name })
    await expect.element(wanted).toBeInViewport(WHOLLY)
    await wanted.click()
  }
  // The 65 seconds of the counter, as minutes and seconds.
  await pressWholly('01:05')
  await pressWholly('Tolls')
  await pressWholly('View')
  // Opening the menu must not count as a press, although `entry` gives Tolls an `onPress`, too.
  expect(press.mock.calls).toEqual([['Wait'], ['View']])

  await pressWholly('5 min')
  await expect.element(page.getByRole('img', { name: 'Rider' })).toBeInViewport(WHOLLY)
})

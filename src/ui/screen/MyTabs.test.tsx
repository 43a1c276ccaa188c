/*
 * Mounts the tabs inside a navigation container and checks which pages exist and where they and
 * their titles stand. The navigator is loaded on demand behind a placeholder, so the tests wait
 * for its content before they measure anything.
 */
import { NavigationContainer } from '@react-navigation/native'
import { Text, View } from 'react-native'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { MyTabs } from './MyTabs'

const Today = () => <Text>Today’s jobs</Text>
const Weekly = () => <Text>This week’s jobs</Text>
const tabs = [
  { name: 'Today', component: Today },
  { name: 'Weekly', component: Weekly },
]

test('opens the given tab, and creates the others when they first show', async () => {
  await render(
    <View style={{ height: 300 }}>
      <NavigationContainer>
        <MyTabs tabs={tabs} page={1} />
      </NavigationContainer>
    </View>,
  )
  await expect.element(page.getByRole('tab', { name: 'Weekly' })).toHaveAttribute('aria-selected', 'true')
  await expect.element(page.getByText('This week’s jobs')).toBeInViewport()
  // Not merely out of view: a page is not created until its tab is first chosen.
  expect(page.getByText('Today’s jobs').elements()).toHaveLength(0)

  await page.getByRole('tab', { name: 'Today' }).click()
  await expect.element(page.getByText('Today’s jobs')).toBeInViewport()
})

test('the titles stand in their places from the first frame', async () => {
  const places: number[] = []
  // Runs after each change to the page and before the browser paints, so it catches the first
  // frame, which a check after the render would miss. The placeholder has no tabs, so the list
  // stays empty until the real bar appears, and is then filled only once.
  const watcher = new MutationObserver(() => {
    const bar = [...document.querySelectorAll('[role=tab]')]
    if (places.length === 0) places.push(...bar.map(tab => tab.getBoundingClientRect().left))
  })
  watcher.observe(document.body, { childList: true, subtree: true })
  await render(
    <View style={{ height: 300 }}>
      <NavigationContainer>
        <MyTabs tabs={tabs} />
      </NavigationContainer>
    </View>,
  )
  await expect.element(page.getByText('Today’s jobs')).toBeInViewport()
  watcher.disconnect()
  // Two titles share the width equally, so the second starts at half.
  expect(places).toEqual([0, innerWidth / 2])
})

test('the browser cannot scroll to a hidden tab, which would leave all tabs shifted', async () => {
  await render(
    <View style={{ height: 300 }}>
      <NavigationContainer>
        <MyTabs tabs={tabs} page={1} />
      </NavigationContainer>
    </View>,
  )
  // Choosing the other tab makes both pages exist, with the weekly one now hidden at the side.
  await page.getByRole('tab', { name: 'Today' }).click()
  const today = page.getByText('Today’s jobs')
  // Waits for the slide to end, as otherwise a shift could not be told from the animation.
  await expect.poll(() => today.query()?.getBoundingClientRect().left).toBe(0)
  // Asks the browser for the same scroll that a focused control in a hidden tab would cause.
  page.getByText('This week’s jobs').element().scrollIntoView()
  expect(today.element().getBoundingClientRect().left).toBe(0)
})

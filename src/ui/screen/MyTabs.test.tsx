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

test('opens on the page asked for and builds the others when they are first shown', async () => {
  await render(
    <View style={{ height: 300 }}>
      <NavigationContainer>
        <MyTabs tabs={tabs} page={1} />
      </NavigationContainer>
    </View>,
  )
  await expect.element(page.getByRole('tab', { name: 'Weekly' })).toHaveAttribute('aria-selected', 'true')
  await expect.element(page.getByText('This week’s jobs')).toBeInViewport()
  expect(page.getByText('Today’s jobs').elements()).toHaveLength(0)

  await page.getByRole('tab', { name: 'Today' }).click()
  await expect.element(page.getByText('Today’s jobs')).toBeInViewport()
})

test('a page that is out of view cannot be scrolled to, which would shift all pages for good', async () => {
  await render(
    <View style={{ height: 300 }}>
      <NavigationContainer>
        <MyTabs tabs={tabs} page={1} />
      </NavigationContainer>
    </View>,
  )
  await page.getByRole('tab', { name: 'Today' }).click()
  const today = page.getByText('Today’s jobs')
  await expect.poll(() => today.query()?.getBoundingClientRect().left).toBe(0)
  page.getByText('This week’s jobs').element().scrollIntoView()
  expect(today.element().getBoundingClientRect().left).toBe(0)
})

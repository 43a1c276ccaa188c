import dayjs from 'dayjs'
import { Pressable, Text } from 'react-native'
import { Provider } from 'react-redux'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setSessionField, store } from '#/core/store/store'
import { formatDate } from '#/rules/dates'
import { writeDatesIn } from './useDateLocale'
import { type StoreProps, WarpperComponent } from './WarpperComponent'

const language = (keyword: string, id = 2) =>
  store.dispatch(setSessionField('language', { id, name: keyword, keyword }))

const show = (screen: React.ReactNode) => render(<Provider store={store}>{screen}</Provider>)

beforeEach(() => language('en', 1))

test('a screen always gets the current session, even if its parent passes a prop with that name', async () => {
  const Name = WarpperComponent(({ session, setSession, greeting }: StoreProps & { greeting: string }) => (
    <Pressable role="button" onPress={() => setSession('user', { first_name: 'Ada' })}>
      <Text>{`${greeting} ${session.user?.first_name ?? 'nobody'}`}</Text>
    </Pressable>
  ))
  const parent = { greeting: 'Hello', session: { user: { first_name: 'Eve' } } }
  await show(<Name {...parent} />)
  await page.getByRole('button', { name: 'Hello nobody' }).click()
  await expect.element(page.getByRole('button', { name: 'Hello Ada' })).toBeVisible()
})

test('each screen has a loading flag of its own', async () => {
  const Load = WarpperComponent(({ name, loading, setLoading }: StoreProps & { name: string }) => (
    <Pressable role="button" onPress={() => setLoading(!loading)}>
      <Text>{`${name} ${loading ? 'loads' : 'rests'}`}</Text>
    </Pressable>
  ))
  await show([<Load key={1} name="one" />, <Load key={2} name="two" />])
  await page.getByText('one rests').click()
  await expect.element(page.getByText('one loads')).toBeVisible()
  await expect.element(page.getByText('two rests')).toBeVisible()
})

test('the console logs when a screen opens and closes', async () => {
  const log = vi.spyOn(console, 'log').mockReturnValue()
  const listeners = new Map<string, () => void>()
  const navigation = {
    addListener(event: string, listener: () => void) {
      listeners.set(event, listener)
      return () => listeners.delete(event)
    },
  }
  const Screen = WarpperComponent((_props: StoreProps & { navigation: typeof navigation }) => null)
  const { unmount } = await show(<Screen navigation={navigation} />)
  listeners.get('focus')?.()
  listeners.get('blur')?.()
  expect(log.mock.calls.map(([text]) => text)).toEqual(['Enters in', 'leaves from'])
  await unmount()
  expect(listeners.size).toBe(0)
  log.mockRestore()
})

test("dates are in the driver's language if the date library knows it", async () => {
  const January = WarpperComponent((_props: StoreProps) => <Text>{dayjs('2024-01-15').format('MMMM')}</Text>)
  await show(<January />)
  await expect.element(page.getByText('January')).toBeVisible()

  language('fr')
  await expect.element(page.getByText('janvier')).toBeVisible()
  language('ps')
  language('es', 0)
  await expect.element(page.getByText('janvier')).toBeVisible()
  language('es')
  await expect.element(page.getByText('enero')).toBeVisible()
  language('fr')
  await expect.element(page.getByText('janvier')).toBeVisible()
})

test.for(['en', 'es', 'fr', 'pl', 'ru', 'ar', 'fa', 'ku', 'he', 'lv'])(
  'in "%s" noon and midnight are written differently',
  async keyword => {
    await writeDatesIn({ id: 2, keyword })
    const timeAt = (hour: number) => formatDate(new Date(2026, 2, 4, hour, 30), 'hh:mm A', false)
    expect(timeAt(12)).not.toBe(timeAt(0))
  },
)

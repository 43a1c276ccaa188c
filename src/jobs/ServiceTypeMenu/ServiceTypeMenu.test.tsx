/*
 * Checks which service the menu announces, and how often, through the event bus and its two
 * callbacks. Mounting signs a driver in, draws the menu with a listening tab and returns a reader
 * of the recorded calls, which the tests compare with the expected lists.
 */
import { useEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { EventBus } from '#/core/EventBus'
import type { SessionRecord } from '#/core/store/store'
import { button } from '#/testing/controls'
import { configOf, signIn } from '#/testing/session'
import { ON_SERVICE_TYPE_CHANGED_EVENT, ServiceTypeMenu } from './ServiceTypeMenu'

const services = (...ids: number[]) => ids.map(service_type_id => ({ service_type_id }))

function Tab({ posted }: { posted: () => void }) {
  useEffect(() => {
    EventBus.listen(ON_SERVICE_TYPE_CHANGED_EVENT, 'Tab', posted)
    // Ends the listening under the same key, so that a tab of an earlier test hears nothing of the
    // next.
    return () => EventBus.removeEventFromKey(ON_SERVICE_TYPE_CHANGED_EVENT, 'Tab')
  }, [posted])
  return null
}

/** Draws the menu above a tab, which begins to listen after the menu has mounted. */
async function mount(fields: Partial<SessionRecord>, selectedServiceType?: number) {
  const [posted, onServiceTypeChanged, onServiceTypeClicked] = [vi.fn(), vi.fn(), vi.fn()]
  signIn(fields)
  await render(
    <>
      <ServiceTypeMenu {...{ selectedServiceType, onServiceTypeChanged, onServiceTypeClicked }} />
      <Tab posted={posted} />
    </>,
  )
  // Gives the arguments in the order bus, changed, clicked. It is a function so that poll can read
  // again, since the first selection comes only after a microtask.
  return () => [posted, onServiceTypeChanged, onServiceTypeClicked].map(({ mock }) => mock.calls.flat())
}

const config = configOf('cargo_delivery_enabled')
config.module_config.taxi_enabled = 'N'

// The last two columns are the service announced first and the number of buttons. In the first row
// only 8 is active, so the wanted 1 is passed over and no menu is drawn.
test.each([
  ['the one service, without a menu', { activeServices: services(8), HomeArray: services(1, 2) }, 1, 8, 0],
  ['the wanted one of those that he is online for', { HomeArray: services(1, 2) }, 2, 2, 1],
  ["the company's first", { company_config: config }, undefined, 9, 0],
])('announces %s', async (_, fields, wanted, first, menus) => {
  const heard = await mount(fields, wanted)
  await expect.poll(heard).toEqual([[first], [first], [first]])
  expect(page.getByRole('button').all()).toHaveLength(menus)
})

test('a choice is announced only when it changes the service', async () => {
  const heard = await mount({ activeServices: services(1, 7) })
  for (const name of ['E-Hailing', 'Delivery']) {
    await button('Service Type, E-Hailing').click()
    await page.getByRole('menuitem', { name }).click()
  }
  await expect.element(button('Service Type, Delivery')).toBeVisible()
  // Mounting announces 1 to all three. Choosing E-Hailing again adds a 1 to the clicks only, then
  // Delivery adds 7 everywhere.
  expect(heard()).toEqual([
    [1, 7],
    [1, 7],
    [1, 1, 7],
  ])
})

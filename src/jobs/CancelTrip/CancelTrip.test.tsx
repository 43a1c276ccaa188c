import type { ComponentProps } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Service } from '#/config/codes/services'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { mountAlone } from '#/testing/mount'
import { CancelTrip } from './CancelTrip'

const reasons_list = [
  { cancellation_reason_id: 4, cancellation_title: 'Nobody came' },
  { cancellation_reason_id: 5, cancellation_title: 'Flat tyre' },
]

async function mount(params?: RouteParams['CancelTrip'], reply: object = { reasons_list }) {
  const server = answerByPath({ cancellation_reason: reply })
  const steps: unknown[] = []
  vi.spyOn(NavigationService, 'goBack').mockImplementation(() => {
    steps.push('closed')
  })
  const onCancel = (...answer: unknown[]) => {
    steps.push(answer)
  }
  const route = { key: '1', name: 'CancelTrip', params: { onCancel, ...params } } as const
  await mountAlone(<CancelTrip route={route satisfies ComponentProps<typeof CancelTrip>['route']} />)
  return { asked: () => server.asked('cancellation_reason'), steps }
}

const reason = (name: string) => page.getByRole('radio', { name })
const button = (name: string) => page.getByRole('button', { name, exact: true })

beforeEach(() => {
  store.dispatch(setSessionField('company', { company_id: 900 }))
})
afterEach(() => vi.restoreAllMocks())

test('the screen closes before it hands over the reason, and hands it over once', async () => {
  const { asked, steps } = await mount()
  await expect.element(button('CANCEL')).toBeDisabled()
  await reason('Nobody came').click()
  await reason('Flat tyre').click()
  await expect.element(reason('Nobody came')).not.toBeChecked()
  await button('CANCEL').click()
  await userEvent.keyboard('{Escape}')
  expect(steps).toEqual(['closed', [5]])
  expect(asked()).toEqual([{ company_id: '900', user_type: '1', service_type: '1', trip_status: '1' }])
  expect(reason('Other').query()).toBeNull()
})

test("the driver's own words are sent as he typed them, and stay while he looks at other reasons", async () => {
  const { steps } = await mount({ showOtherReason: true })
  await reason('Other').click()
  await button('CANCEL').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Please enter other reason')
  expect(steps).toEqual([])

  await page.getByLabelText('Write a reason').fill(' Storm ')
  await reason('Flat tyre').click()
  await expect.element(page.getByLabelText('Write a reason')).not.toBeInTheDocument()
  await reason('Other').click()
  await expect.element(page.getByLabelText('Write a reason')).toHaveValue(' Storm ')
  // The button takes no second press for a while.
  await expect.element(button('CANCEL')).toBeEnabled()
  await button('CANCEL').click()
  expect(steps).toEqual(['closed', [' Storm ', true]])
})

test.each<[Service, string, string]>([
  [2, 'CANCEL TRIP', 'CONTINUE TRIP'],
  [7, 'Cancel Order', 'CONTINUE ORDER'],
  [8, 'Cancel Delivery', 'CONTINUE DELIVERY'],
  [9, 'Cancel Delivery', 'CONTINUE DELIVERY'],
])(
  "for service %i the driver reads that service's own words, and can go on with the job",
  async (tripType, title, goOn) => {
    const { asked, steps } = await mount({ tripType, tripStatus: 4 }, {})
    await expect.element(page.getByRole('heading', { name: title })).toBeVisible()
    await button(goOn).click()
    expect(steps).toEqual(['closed'])
    expect(asked()).toMatchObject([{ service_type: String(tripType), trip_status: '4' }])
  },
)

import type { ComponentType } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { answerByPath, lost } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { routes } from './routes/routes'

afterEach(() => vi.restoreAllMocks())

const nothing: Parameters<typeof answerByPath>[0] = {
  'vehicle/assign': {},
  'subscription/list': { subscription_list: [] },
  vehicle_types: { vehicle_type_list: [] },
  cancellation_reason: { reasons_list: [{ cancellation_reason_id: 4, cancellation_title: 'Nobody came' }] },
  'trip/upcoming': { trips: [], is_last: 'Y' },
  'auth/user': { user: { id: 7 } },
}

test.each<[name: keyof RouteParams, params: object | undefined, lostReply: string, shown: RegExp]>([
  ['SubscribeNow', { serviceType: 1 }, 'vehicle/assign', /not subscribe/],
  ['TaxiSubscription', { serviceType: 1 }, 'vehicle/assign', /Vehicle type not assigned/],
  ['ViewEditDocumentsDriver', { type: 2 }, 'vehicle/assign', /Vehicle type not assigned/],
  ['SelectServiceType', { service_type_id: '8' }, 'vehicle_types', /No Vehicle found/],
  ['ScheduleMain', undefined, 'vehicle/assign', /No/],
  ['PersonalInfo', undefined, 'vehicle/assign', /Vehicle type not assigned/],
  ['CancelTrip', {}, 'cancellation_reason', /Nobody came/],
])(
  '%s (%j) shows that the reply to %s was lost, and loads by itself when the network is back',
  async (name, params, path, shown) => {
    signIn()
    const answers = { ...nothing, [path]: lost }
    answerByPath(answers)
    await mountScreen(name, routes[name].screen as ComponentType<never>, params)
    await expect.element(button('RETRY')).toBeVisible()
    expect(page.getByText(shown).query()).toBeNull()

    answers[path] = nothing[path] ?? {}
    setOnline(false)
    setOnline(true)
    await expect.element(page.getByText(shown).first()).toBeVisible()
    await expect.element(button('RETRY')).not.toBeInTheDocument()
  },
)

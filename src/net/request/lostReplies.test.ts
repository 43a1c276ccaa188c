// What a driver sees and can do if the server has done what he asked, but its reply is lost. There is a row for each
// operation that changes something. If the application asks the server what has happened, the row is also tried.

import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { lost, refused } from '#/testing/answerByPath'
import { startSession } from '#/testing/session'

type Row = { method?: string; endPoint: string; findOut?: unknown }
type Ask = (...given: unknown[]) => void

/** All operations that change something at the server. */
const operations = vi.hoisted((): { name: string; isFoundOut: boolean; ask: Ask }[] => [])

vi.mock('#/net/request/operation', async importOriginal => {
  const original = await importOriginal<typeof import('./operation')>()
  const noting = (make: unknown) => (row: Row) => {
    const ask = (make as (row: Row) => Ask)(row)
    const { method = 'post', endPoint, findOut } = row
    if (method !== 'get') operations.push({ name: `${method} ${endPoint}`, isFoundOut: !!findOut, ask })
    return ask
  }
  return { ...original, operation: noting(original.operation), promised: noting(original.promised) }
})

const place = { type: 4, location: 'Quay 1', latitude: 1, longitude: 2 }
const contact = { contact_name: 'Mira', dial_code: '+1', phone_number: '2025550143' }
const listed = { user_contact_id: 3, user_contact_dial_code: '+1', user_contact_phone_number: 2025550143 }
const account = { bank_name: 'Harbour', account_name: 'Ada', account_number: '12' }
const types = (is_active: string) => [
  { vehicle_type_id: 1, is_default: 'Y' },
  { vehicle_type_id: 2, is_active },
]

/**
 * After a lost reply to these, the application asks the server, and the driver is told what has happened. For each
 * operation: its arguments, and what the server answers to that question if the request has gone through, and if it has
 * not.
 */
const FOUND_OUT: Record<string, [given: unknown[], done: object, notDone: object]> = {
  'post v3.2/auth/change_password': [[{ user_id: 7, old_password: 'a', new_password: 'b' }], {}, refused(-1)],
  'post v3.2/auth/set_password': [[7, { password: 'b' }], { user: { id: 7 } }, refused(1004)],
  // The same call is sent again. A server that gives only one token for each proof refuses it, and the newcomer has to
  // prove his number again.
  'post v3.2/auth/token': [
    [{ user_id: 7 }],
    { token_detail: { type: 'Bearer', token: 'new' } },
    refused(1004),
  ],
  // Only for a new phone number and a deletion. The driver can simply repeat any other change.
  'put v3.2/auth/user': [
    [{ _path: 7, dial_code: '+1', phone_number: '2' }],
    { user: { dial_code: '+1', phone_number: 2 } },
    { user: { dial_code: '+1', phone_number: 1 } },
  ],
  'post v3.2/driver/account': [
    [{ user_id: 7, user_type: '2', ...account }],
    { ...account, account_number: 12 },
    {},
  ],
  'post v3.2/base/user_contacts': [
    [{ user_id: 7, ...contact }],
    { contact_list: [listed] },
    { contact_list: [] },
  ],
  'delete v3.2/base/user_contacts': [
    [{ user_id: 7, emergency_contact_id: '3' }],
    { contact_list: [] },
    { contact_list: [listed] },
  ],
  'post v3.2/passenger/locations': [
    [{ user_id: '7', ...place }],
    { location: [{ type: 4, address: 'Quay 1' }] },
    { location: [] },
  ],
  'delete v3.2/passenger/locations': [
    [{ _path: 7, location_id: '3' }],
    { location: [] },
    { location: [{ type: 4, id: 3 }] },
  ],
  'post v3.2/driver/destination': [
    [{ driver_id: 7, ...place }],
    { destination: { location: 'Quay 1' } },
    { destination: null },
  ],
  'post v3.2/driver/subscription/assign': [
    [{ driver_id: 7, subscription: 2 }, 1],
    { commission_id: '2', end_date: -1 },
    {},
  ],
  'post v3.2/reward/redeem': [
    [{ user_id: 7, reward_program_id: 'a', redeem_points: 20 }, 120],
    { user_reward: { ponits: '100' } },
    { user_reward: { ponits: 120 } },
  ],
  'put v3.2/driver/vehicle_types': [
    [{ vehicle_type_ids: '1,2' }, 8],
    { vehicle_type_list: types('Y') },
    { vehicle_type_list: types('N') },
  ],
  'post v3.2/queue/enter': [[{ queue_id: 1 }], { sequance_number: '4' }, { sequance_number: 0 }],
  // The same status is set again.
  'post v3.2/driver/change_status': [[{ status: 0, driver_id: 7 }], {}, refused(-1)],
  'post v3.2/vehicle/details': [[{ driver_id: 7 }], { vehicle_id: 5 }, {}],
}

/**
 * All other operations, by what the driver sees and can do after a lost reply. Unless the text says otherwise, he first
 * reads "Something went wrong".
 */
const OTHERS: Record<string, string[]> = {
  'He can do it again. Doing it twice changes nothing.': [
    'post v3.2/auth/login',
    'post v3.2/auth/logout',
    'put v3.2/driver/account',
    'put v3.2/base/documents',
    'post v3.2/base/documents',
    'post v3.2/base/extra_fields',
    'put v3.2/passenger/locations',
    'post v3.2/driver/subscription/stopautorenew',
  ],
  'He sees no error. He can remove it again, and then it disappears from the screen as well.': [
    'delete v3.2/driver/destination',
  ],
  'He can send it again. Then it arrives twice.': ['post v3/alert/issue'],
  'The phone sends it again until there is an answer, and tells him so. It may arrive twice.': [
    'post v3.2/alert/sos',
  ],
  'He asks for a new code, or signs in again.': ['post v3.2/auth/send_otp', 'post v3.2/auth/verify_otp'],
  'He can go on: his new account is found by its phone number.': ['post v3.2/auth/user'],
  'The phone takes him out of the queue again at his next position.': ['post v3.2/queue/leave'],
  'The job is read again until the server has answered. The error goes if the job has moved on.': [
    'put v3.2/trip',
    'post v3.2/trip/end',
    'put v3.2/trip/schedule_accept',
    'put v3.2/trip/schedule_cancel',
    'put v3.2/rental',
    'post v3.2/rental/end',
    'put v3.2/parcel',
    'post v3.2/parcel/end',
    'put v3.2/parcel/schedule_accept',
    'put v3.2/parcel/schedule_cancel',
    'put v3.2/cargo',
    'post v3.2/cargo/end',
    'put v3.2/delivery',
    'post v3.2/delivery/deliver',
  ],
  'His trip opens, if the server has begun one.': [
    'post v3.2/trip/manual_start',
    'post v3.2/trip/token_booking',
  ],
  "The rider's yes counts all the same, and the rider can be asked again.": [
    'put v3.2/trip/vehicletype',
    'put v3.2/trip/luggage',
    'put v3.2/rental/vehicletype',
  ],
  'If the list of tolls has it, he reads that it was added. If not, the phone sends it again once it can arrive no more.':
    ['post v3.2/trip/tolls', 'post v3.2/rental/tolls', 'post v3.2/parcel/tolls', 'post v3.2/cargo/tolls'],
  'He goes on without another try.': [
    'post v3.2/trip/rating',
    'post v3/rentaltrip/rating',
    'post v3.2/parcel/rating',
    'post v3.2/cargo/rating',
  ],
  'He sees no error: the phone sends it by itself, and repeats it if the server needs it.': [
    'post v3.2/driver/update_hours',
    'post v3.2/trip/driver_acknowledge',
    'post v3.2/rental/driver_acknowledge',
    'post v3.2/parcel/driver_acknowledge',
    'post v3.2/cargo/driver_acknowledge',
    'post v3.2/delivery/driver_acknowledge',
    'post v3.2/trip/trip_image',
    'post v3.2/rental/trip_image',
    'post v3.2/parcel/trip_image',
    'post v3.2/cargo/trip_image',
    'post v3.2/delivery/trip_image',
  ],
  'He reads that it is pending, not that it has failed, and the wallet asks the server what has become of the money.':
    [
      'post v3.2/wallet/driver_wallet',
      'post v3.2/wallet/withdraw',
      'post v3.2/wallet/transfer_credit',
      'post v3/stripe/wallet_payment',
      'post v3/*/wallet_payment',
      'post v3/sangapay/wallet_payment',
      'post v3/paystack/wallet_payment',
      'post v3/paygate/paygate_make_payment',
      'post v3/pegpay/pegpay_wallet_payment',
      'post v3/safari/payment',
      'post v3/safari/withdraw',
      'post v3/c_grate/payment',
      'post v3/asia_hawala/payment',
      'post api/v3/cxpay/wallet_payment',
    ],
  'The list of cards is read again, and shows whether the change was made.': [
    'post v3/stripe/addcard',
    'post v3/paygate/paygate_vault',
    'post v3/paymentsos/addcard',
    'post v3/fiserv/addcard',
  ],
  'The list of cards is read first. He sees an error only if it still has the card.': [
    'post v3/stripe/deletecard',
    'delete v3/*/deletecard',
    'delete v3/paygate/paygate_vault',
    'delete v3/sangapay/token',
    'delete v3/paystack/delete_token',
  ],
  'Nothing has happened yet: the call only asks, or opens a page where he would pay.': [
    'post v3.2/auth/check_password',
    'post v3.2/auth/check_phone',
    'post v3.2/auth/verify_user',
    'post v3.2/trip/user_rating',
    'post v3/stripe/cardlist',
    'post v3/stripe/p24token',
    'post molpay/view',
    'post razorpay/view',
    'post v3/ambank/ambankconfirm',
    'post v3/asiahawala/get_url',
    'post v3/asiahawala/view',
    'post v3/billplz/view',
    'post v3/dpo/view',
    'post v3/dragonpay/dragonpaygeturl',
    'post v3/dragonpay/view',
    'post v3/fac/view',
    'post v3/fastpay/get_url',
    'post v3/fastpay/view',
    'post v3/fiserv/get_url',
    'post v3/fiserv/view',
    'post v3/flutter_wave/view',
    'post v3/greenpay/get_url',
    'post v3/greenpay/view',
    'post v3/hesab/view',
    'post v3/paygate/paygate_get_order_info',
    'post v3/paygate/paygate_payhost_get_order_info',
    'post v3/paynow/view',
    'post v3/paypal/view',
    'post v3/paystack/paystack_get_order_info',
    'post v3/payu/view',
    'post v3/payu_in/view',
    'post v3/pesapal/view',
    'post v3/razorpay/view',
    'post v3/safari/view',
    'post v3/telebirr/get_url',
    'post v3/telebirr/view',
    'post v3/theteller/config',
    'post v3/theteller/view',
    'post v3/tilopay/view',
    'post v3/touchngo/touchngo_get_order_info',
    'post v3/touchngo/touchngo_get_payment_data',
  ],
  'No screen uses it.': ['post v3/rentaltrip/broadcastaccept', 'post v3/c_grate/verify_payment'],
}

const sources = import.meta.glob<string>(
  ['/src/{net,live,actions,jobs,features,shell}/**/*.{ts,tsx}', '!/src/**/*.test.*'],
  { query: '?raw', import: 'default' },
)
const modules = import.meta.glob('/src/{net,live,actions,jobs,features,shell}/**/*.{ts,tsx}')

/** The calls of the payment service, whose paths are written as texts in its tables. */
const paymentCalls: string[] = []
/** The files that call the server without an operation's row. Only the ones in `ASKERS` may. */
const askers: string[] = []
const ASKERS = ['apiCall.ts', 'operation.ts', 'paymentService.ts']

beforeAll(async () => {
  const texts = await Promise.all(
    Object.entries(sources).map(async ([file, read]) => [file, await read()] as const),
  )
  for (const [file, text] of texts) {
    if (/\b(operation|promised)\(/.test(text) && !file.endsWith('/operation.ts')) await modules[file]?.()
    if (/\bapiCall(<.*>)?\(/.test(text) && !text.includes("method: 'get'")) askers.push(file)
    for (const [, call = ''] of text.matchAll(/['`]((?:post|put|patch|delete) [^'`\s]+)['`]/g))
      paymentCalls.push(call.replace(/\$\{\w+\}/, '*'))
  }
})
afterEach(() => vi.restoreAllMocks())

const sorted = (names: string[]) => [...new Set(names)].sort()

test('each operation that changes something has its row', () => {
  const all = operations.map(({ name }) => name)
  const foundOut = operations.filter(({ isFoundOut }) => isFoundOut).map(({ name }) => name)
  const rows = Object.keys(FOUND_OUT)
  expect(sorted([...all, ...paymentCalls])).toEqual(sorted([...rows, ...Object.values(OTHERS).flat()]))
  expect(sorted(foundOut)).toEqual(sorted(rows))
  expect(askers.map(file => file.split('/').at(-1)).sort()).toEqual(ASKERS)
})

/** Runs an operation and loses its reply. All later requests get this answer. */
function hear(ask: Ask, given: unknown[], answer: object): Promise<string> {
  const replies = [lost]
  vi.spyOn(window, 'fetch').mockImplementation(async () => {
    await replies.shift()?.()
    return Response.json('error_code' in answer ? { status: 0, ...answer } : { status: 1, data: answer })
  })
  return new Promise(resolve => {
    ask(
      ...given,
      () => resolve('done'),
      () => resolve('failed'),
    )
  })
}

test.each(Object.entries(FOUND_OUT))(
  'after a lost reply to "%s" the caller is told what has happened',
  async (name, [given, done, notDone]) => {
    startSession({ user: { id: 7 }, token: 'Bearer 7' })
    for (const { ask } of operations.filter(each => each.isFoundOut && each.name === name)) {
      expect(await hear(ask, given, done)).toBe('done')
      expect(await hear(ask, given, notDone)).toBe('failed')
    }
  },
)

/*
 * Checks how session and trip outlast a page, by running the real persistor and root reducer on a
 * phone whose storage is one JSON text in memory. `start` can be called again on the same phone,
 * so a second store shows what the first has saved. A typical test awaits `restored`, because
 * nothing is saved before that, then runs the fake timers to let the gathered save happen.
 */
import { legacy_createStore } from 'redux'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reloadWhenFree, startOnceMore } from '#/platform/reload'
import { setSessionField, setTripField } from './actions'
import { createPersistor } from './createPersistor'
import { rootReducer } from './rootReducer'

vi.mock('#/platform/reload', () => ({
  reloadWhenFree: vi.fn(async () => {}),
  startOnceMore: vi.fn(async () => {}),
}))

/** The storage of a phone, and a function that starts the application on it, as often as a test needs. */
function setUp(entry?: unknown) {
  // `JSON.stringify(undefined)` gives `undefined`, so `setUp()` without an entry is a phone that
  // has stored nothing.
  const device = { entry: JSON.stringify(entry), writes: 0 }
  const read = vi.fn(async (): Promise<unknown> => device.entry && JSON.parse(device.entry))
  // Replaces the whole entry whatever `asChange` says, so a test about that option must look at
  // the arguments of the call.
  const write = vi.fn(async (_name: string, value: unknown, _options?: object) => {
    device.entry = JSON.stringify(value)
    device.writes++
  })
  const start = () => {
    const store = legacy_createStore(rootReducer)
    return { store, pStore: createPersistor(store, read, write) }
  }
  return { device, read, write, start }
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.clearAllMocks()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('after a restart, session and trip are as they were before, and nothing else is kept', async () => {
  const { start } = setUp()
  const { store, pStore } = start()
  await pStore.restored
  store.dispatch(setSessionField('token', 'Token 1'))
  store.dispatch(setSessionField('vehicle_id', undefined))
  store.dispatch(setTripField('currentTrip', { id: 7, type: 1, status: 4 }))
  await vi.runAllTimersAsync()

  const next = start()
  // Only reading `restored` starts the restore, so until then the new store has its initial
  // values.
  expect(next.store.getState().session.token).toBe('')
  await next.pStore.restored
  const { session, trip } = next.store.getState()
  expect(session).toEqual({ ...store.getState().session, vehicle_id: undefined })
  expect(session).not.toHaveProperty('vehicle_id')
  expect(trip).toEqual(store.getState().trip)
})

test('the lines of a chat come back with the notes on their job', async () => {
  const { start } = setUp()
  const { store, pStore } = start()
  await pStore.restored
  // JSON turns the date into text, and `keptLines` makes it a `Date` again. The chats slice itself
  // is not saved: the line comes back from the notes under '1 7', the type and id of its job.
  const line = { _id: 'a', text: 'Gate code 4711', createdAt: new Date(5), user: { _id: '31' }, tripId: 7 }
  store.dispatch(setTripField('jobNotes', { '1 7': { chat: [line] }, '1 8': { startTimeStamp: 5 } }))
  await vi.runAllTimersAsync()
  const next = start()
  await next.pStore.restored
  expect(next.store.getState().chats.chats).toEqual([line])
})

test('stored values replace the initial ones, but not those written while the storage was being read', async () => {
  const { start, device } = setUp({ session: { token: 'Token 1', fcmToken: 'old' } })
  const { store, pStore } = start()
  const expected = { ...store.getState().session, token: 'Token 1', fcmToken: 'new' }
  // Reading `restored` takes the snapshot of the initial values at once, while the stored ones
  // arrive later. So the next change falls in between: 'new' differs from the snapshot and beats
  // 'old', while the untouched token comes from the storage.
  const { restored } = pStore
  store.dispatch(setSessionField('fcmToken', 'new'))
  await restored
  expect(store.getState().session).toEqual(expected)
  expect(store.getState().trip.tripPath).toEqual([])
  await vi.runAllTimersAsync()
  expect(JSON.parse(device.entry).session).toEqual(expected)
})

// The rows spoil the values in three ways: missing, `null`, and of the wrong kind, such as a
// record where a list belongs.
test.each([{}, { tripPath: null, currentTrip: null }, { tripPath: {}, currentTrip: [], nextTrip: 'text' }])(
  'a stored list or record that is missing or broken gets its initial value, and the rest is kept: %j',
  async broken => {
    const { store, pStore } = setUp({ trip: { ...broken, newTripTimestamp: 5, trip: null } }).start()
    const fresh = store.getState().trip
    await pStore.restored
    expect(store.getState().trip).toEqual({ ...fresh, newTripTimestamp: 5, trip: null })
  },
)

// The stored id is the text '7' and `endAskedFor` the number 7, yet they count as the same job.
// The time 0 stood for a missing one, so it does not appear in the notes. Without the id of a
// current trip, the notes have no owner and are dropped.
test.each([
  ['the job in hand', { id: '7', type: 1, status: 5 }, { '1 7': { startTimeStamp: 5, isEndAskedFor: true } }],
  ['nobody', {}, {}],
])('the notes that an older version has stored are given to %s', async (_whose, currentTrip, jobNotes) => {
  const { store, pStore } = setUp({
    trip: { currentTrip, startTimeStamp: 5, arrivedTimeStamp: 0, endAskedFor: 7 },
  }).start()
  const fresh = store.getState().trip
  await pStore.restored
  expect(store.getState().trip).toEqual({ ...fresh, currentTrip, jobNotes })
})

test.each([
  ['at the gateway', {}, { place: 'gateway', knows: 'nothing', openUntil: 0 }],
  ['called pending', { openUntil: 5, told: 2 }, { place: 'back', knows: 'pending', openUntil: 5, told: 2 }],
  ['called failed', { openUntil: 5, told: 3 }, { place: 'back', knows: 'failed', openUntil: 5, told: 3 }],
  ['paid unheard', { openUntil: 5, result: 1 }, { place: 'over', knows: 'nothing', openUntil: 5, result: 1 }],
])('a payment stored by an older version is read as %s', async (_, fields, placed) => {
  const payment = { transaction_id: 'a', driver_id: 7, type: 1, amount: '5', startedAt: 1 }
  const { start } = setUp({ session: { running_payments: [{ ...payment, ...fields }] } })
  // The second persistor reads the storage only in its turn, after the first has saved the
  // converted payments. So this also shows that reading them again changes nothing.
  for (const { store, pStore } of [start(), start()]) {
    await pStore.restored
    expect(store.getState().session.running_payments).toEqual([{ ...payment, ...placed }])
    await vi.runAllTimersAsync()
  }
})

test.each([undefined, null, 'text', [], { session: 'text', trip: null }])(
  'with a broken entry in the storage, the application starts as if new: %j',
  async entry => {
    const { store, pStore } = setUp(entry).start()
    const fresh = store.getState()
    await pStore.restored
    expect(store.getState()).toEqual(fresh)
  },
)

const STORED = {
  session: { token: 'Token 1', is_logged_in: true, user: { id: 7 } },
  trip: { newTripTimestamp: 5 },
}

/** Starts a phone whose storage cannot be read yet. `mend` ends that. */
async function startWithoutStorage() {
  vi.spyOn(console, 'warn').mockReturnValue()
  const phone = setUp(STORED)
  let isDead = true
  phone.read.mockImplementation(async () => {
    if (isDead) throw new Error('no answer')
    return JSON.parse(phone.device.entry)
  })
  const { store, pStore } = phone.start()
  // Resolves although the read has failed, because the persistor goes on waiting for the storage
  // in the background.
  await pStore.restored
  async function mend(): Promise<void> {
    isDead = false
    await vi.runAllTimersAsync()
  }
  const signIn = (id: number) => {
    for (const [key, value] of Object.entries({ token: 'Token 2', is_logged_in: true, user: { id } }))
      store.dispatch(setSessionField(key as 'token', value as string))
  }
  return { device: phone.device, store, pStore, mend, signIn }
}

test('if the storage cannot be read, the page starts once more, then without it, and overwrites nothing', async () => {
  const { device, store, pStore, signIn } = await startWithoutStorage()
  expect(startOnceMore).toHaveBeenCalledOnce()
  expect(store.getState().session.token).toBe('')
  signIn(7)
  // `takeOver` has not run, so `saved` is still `undefined` and `flush` returns without writing,
  // even after a sign-in.
  await pStore.flush()
  expect(JSON.parse(device.entry)).toEqual(STORED)
})

test('once the storage answers, a page in which nobody has signed in reloads, to go on with the kept session', async () => {
  const { device, mend } = await startWithoutStorage()
  await mend()
  expect(reloadWhenFree).toHaveBeenCalledOnce()
  expect(JSON.parse(device.entry)).toEqual(STORED)
})

// The kept session is that of user 7. The same id gets the stored trip with its 5, another one
// starts from the initial 0. The new token wins in both rows, because it was written after the
// first snapshot.
test.each([
  ['has signed in again gets what was kept of his work', 7, 5],
  ['is another one gets nothing of it', 8, 0],
])('once the storage answers, a driver who %s', async (_, id, newTripTimestamp) => {
  const { device, mend, signIn } = await startWithoutStorage()
  signIn(id)
  await mend()
  expect(reloadWhenFree).not.toHaveBeenCalled()
  expect(JSON.parse(device.entry)).toMatchObject({
    session: { token: 'Token 2', user: { id } },
    trip: { newTripTimestamp },
  })
})

test('nothing is saved before the stored entry has been read', async () => {
  const { start, device } = setUp({ session: { token: 'Token 1' } })
  const { store, pStore } = start()
  const { restored } = pStore
  store.dispatch(setSessionField('fcmToken', 'early'))
  await pStore.flush()
  expect(device.writes).toBe(0)
  await restored
})

test('changes that follow each other quickly are saved together', async () => {
  const { start, device } = setUp()
  const { store, pStore } = start()
  await pStore.restored
  // The restore itself causes a save. It must be over before the count starts at 0.
  await vi.runAllTimersAsync()
  device.writes = 0
  store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
  store.dispatch(setTripField('newTripTimestamp', 5))
  await vi.runAllTimersAsync()
  expect(device.writes).toBe(1)
})

test('when the page ends, its last changes are saved at once, also if an earlier save still runs', async () => {
  const { start, write } = setUp()
  const { store, pStore } = start()
  await pStore.restored
  // This save never ends. A `flush` that waited for it would lose the last change.
  write.mockImplementation(() => new Promise(() => {}))
  await vi.runAllTimersAsync()
  store.dispatch(setTripField('newTripTimestamp', 3))
  window.dispatchEvent(new Event('pagehide'))
  expect(write).toHaveBeenLastCalledWith(
    'session',
    expect.objectContaining({ trip: store.getState().trip }),
    { asChange: true },
  )
})

test.each([
  ['once', 1, 0],
  ['again and again', 9, 1],
])(
  'after a save that fails %s, all is saved later, and the driver is told only of a lasting fault',
  async (_, times, told) => {
    vi.spyOn(console, 'warn').mockReturnValue()
    const { start, write, device } = setUp()
    const { store, pStore } = start()
    const tell = vi.fn()
    pStore.onFailure(tell)
    await pStore.restored
    await vi.runAllTimersAsync()
    // With nine faults, the first round uses up two, the save and its repeat after 5 seconds, and
    // the driver is told. Rounds two to eight fail once each, without a repeat or another message.
    // The ninth round saves 4 + 8 = 12, which is 3 + `times`. A single fault is mended by the
    // repeat, so nobody is told.
    for (let time = 0; time < times; time++) write.mockRejectedValueOnce(new Error('lost'))
    for (let time = 0; time < times; time++) {
      store.dispatch(setTripField('newTripTimestamp', 4 + time))
      await vi.runAllTimersAsync()
    }
    expect(tell).toHaveBeenCalledTimes(told)
    store.dispatch(setSessionField('token', 'Token 2'))
    await vi.runAllTimersAsync()
    expect(JSON.parse(device.entry)).toMatchObject({
      session: { token: 'Token 2' },
      trip: { newTripTimestamp: 3 + times },
    })
  },
)

test('a token and a road that were deleted do not stay in the storage', async () => {
  const road = { trip_id: 7, path: [], distance: 0, pickUpDistance: 0, duration: 0 }
  const { start, write } = setUp({ session: { token: 'Token 1' }, trip: { tripPath: [road] } })
  const { store, pStore } = start()
  await pStore.restored
  // The first save after a restore writes the whole record anyway. It is done here, so that the
  // loop tests the deletions alone: a list of roads that shrinks from 1 to 0, and a token that
  // changes.
  await pStore.flush()
  for (const action of [setTripField('tripPath', []), setSessionField('token', '')]) {
    store.dispatch(action)
    await pStore.flush()
    expect(write.mock.lastCall?.[2]).toEqual({ asChange: false })
  }
})

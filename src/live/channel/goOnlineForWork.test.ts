/*
 * Brings a driver with one listed job online and follows the session flags and the status requests
 * that result. The store outlives a test, so the job is listed anew before each one and removed
 * after it. `isToTellOnline` and `isToGoOffline` are set only when an answer or a failure has come
 * back, hence the polling.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setTripField, store } from '#/core/store/store'
import { catchUp } from '#/live/inHand/catchUp'
import { listJob } from '#/live/inHand/listedJobs'
import { answerByPath, refused } from '#/testing/answerByPath'
import { signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { goOnlineForWork } from './goOnlineForWork'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

const session = () => store.getState().session
const online = { status: 1, driver_id: 7, service_type_id: '7' }

beforeEach(() => {
  signIn()
  listJob({ id: 5, type: 7, status: 4 })
})
afterEach(() => {
  store.dispatch(setTripField('listedJobs', []))
  vi.restoreAllMocks()
})

test('if there is no network, the server is told later and only once that the driver is online', async () => {
  const { sent } = answerByPath({ change_status: {} })
  setOnline(false)
  goOnlineForWork()
  await expect.poll(session).toMatchObject({ isOnline: true, isToTellOnline: true })
  expect(sent('change_status')).toEqual([])
  setOnline(true)
  catchUp()
  await expect.poll(() => sent('change_status')).toEqual([online])
  await expect.poll(() => session().isToTellOnline).toBe(false)
  // More list requests than before prove that the second `catchUp` has reached the server. Without
  // this wait, a repeated status message might merely not have been sent yet.
  const questions = sent('order/list').length
  catchUp()
  await expect.poll(() => sent('order/list').length).toBeGreaterThan(questions)
  expect(sent('change_status')).toHaveLength(1)
  expect(session().isToGoOffline).toBeFalsy()
})

test('if the server refuses to have the driver online, he can still finish his work before he goes offline', async () => {
  const { sent } = answerByPath({ change_status: refused(1) })
  goOnlineForWork()
  await expect.poll(session).toMatchObject({ isOnline: true, isToGoOffline: true, isToTellOnline: false })
  catchUp()
  // The refusal has an error code, so `isToTellOnline` is false, and `repeatOnline` sends nothing.
  expect(sent('change_status')).toEqual([online])
})

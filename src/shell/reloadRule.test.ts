/*
 * Puts the page into one state at a time that should hold it and asks `isReloadHarmless` whether a
 * reload would do harm. The tests use a real browser, since the rule depends on typed fields and
 * visible frames. They share the store, the kept form and the document, so whatever one test left
 * behind could hold the page in the next.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { forgetForm, keepEntry, openForm } from '#/core/store/keptForm'
import { setTripField, store } from '#/core/store/store'
import { openCall } from '#/net/request/openCalls'
import { noteUnsaved } from '#/platform/unsaved'
import { isReloadHarmless } from './reloadRule'

afterEach(() => {
  document.body.replaceChildren()
  forgetForm()
})

test.each([
  ['he waits for an answer', openCall],
  ['the camera is open', noteUnsaved],
])('the page does not reload by itself while %s', (_, begin) => {
  expect(isReloadHarmless()).toBe(true)
  // `begin` returns the function that ends the hold, so one body serves both cases.
  const end = begin()
  expect(isReloadHarmless()).toBe(false)
  end()
  expect(isReloadHarmless()).toBe(true)
})

test('a request holds the page as long as it rings, even if its popup never opens', () => {
  const request = { id: 1, type: TRIP_TYPE_NORMAL, status: 1, body: { request_time_out: 20 } }
  store.dispatch(setTripField('newTripRequest', request))
  store.dispatch(setTripField('newTripTimestamp', Date.now() - 19_000))
  expect(isReloadHarmless()).toBe(false)
  // With a time-out of 20 seconds, a request that came 19 seconds ago still rings, and one of 21
  // seconds does not.
  store.dispatch(setTripField('newTripTimestamp', Date.now() - 21_000))
  expect(isReloadHarmless()).toBe(true)
  // `afterEach` clears only the document and the form, so the request is removed here.
  store.dispatch(setTripField('newTripRequest', {}))
})

test('a typed text holds the page, unless it is kept with its form', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  await userEvent.type(field, 'Ada')
  expect(isReloadHarmless()).toBe(false)
  openForm({ key: 'profile', name: 'EditProfile' })
  keepEntry('profile', 'texts', { name: 'Ada', surname: '' })
  await expect.poll(isReloadHarmless).toBe(true)
  // The field now holds more than the kept "Ada", so a reload would lose the new letters.
  await userEvent.type(field, ' M')
  expect(isReloadHarmless()).toBe(false)
})

test('a foreign page in which he may be typing holds the page, and an invisible one does not', () => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  expect(isReloadHarmless()).toBe(false)
  frame.style.visibility = 'hidden'
  expect(isReloadHarmless()).toBe(true)
})

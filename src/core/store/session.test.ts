/*
 * Sends single actions through the root reducer, without the shared store, to check the session's
 * first values and how a reply changes the driver's record.
 */
import { expect, test } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { rootReducer } from './rootReducer'
import { setSessionField } from './store'

test("at first the driver is offline, the language is English and the country is the edition's", () => {
  // An undefined state makes each reducer start from its default; the action itself only has to be
  // a valid one.
  const { session } = rootReducer(undefined, setSessionField('queue_no', 0))
  expect(session).toMatchObject({ token: '', isOnline: false, HomeArray: [], language: { keyword: 'en' } })
  expect(session.default_country).toMatchObject({ shortName: EditionConfig.defaultCountryCode, code: '+1' })
})

test.each([
  ['a part of his record', { last_name: 'Byron' }, { id: 7, first_name: 'Ada', last_name: 'Byron' }],
  ['his record without the id', { id: undefined, first_name: 'Eve' }, { id: 7, first_name: 'Eve' }],
  ['another driver', { id: 8 }, { id: 8 }],
  ['an empty record', {}, {}],
])('the driver after a reply with %s', (_name, reply, expected) => {
  // Driver 7 is the start for each row: id 8 replaces him, while a missing id keeps 7.
  const before = rootReducer(undefined, setSessionField('user', { id: 7, first_name: 'Ada' }))
  expect(rootReducer(before, setSessionField('user', reply)).session.user).toEqual(expected)
})

import { expect, test } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { rootReducer } from './rootReducer'
import { setSessionField } from './store'

test("a fresh installation speaks English, is offline and stands in the edition's country", () => {
  const { session } = rootReducer(undefined, setSessionField('queue_no', 0))
  expect(session).toMatchObject({ token: '', isOnline: false, HomeArray: [], language: { keyword: 'en' } })
  expect(session.default_country).toMatchObject({ shortName: EditionConfig.defaultCountryCode, code: '+1' })
})

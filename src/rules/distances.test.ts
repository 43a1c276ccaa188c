import { beforeEach, expect, test } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { setSessionField, store } from '#/core/store/store'
import { formatDistance, formatOnlyDistance } from './distances'

beforeEach(() => {
  store.dispatch(setSessionField('company_config', undefined))
})

test.each([
  { unit: 1, metres: 1609.344, text: '1.61 km' },
  { unit: 1, metres: '500', text: '0.50 km' },
  { unit: 1, metres: 0, text: '0.00 km' },
  { unit: 2, metres: 1609.344, text: '1.00 miles' },
  { unit: undefined, metres: 1609.344, text: '1.00 miles' },
  { unit: 1, metres: undefined, text: '' },
])('$metres metres in unit $unit read "$text"', ({ unit, metres, text }) => {
  if (unit) {
    const format_config = { distance_unit: unit }
    store.dispatch(setSessionField('company_config', { ...getDefautDriverConfig(), format_config }))
  }
  expect(formatDistance(metres)).toBe(text)
})

test('a distance that is already in the company’s unit only gets the name of the unit', () => {
  store.dispatch(setSessionField('company_config', getDefautDriverConfig()))
  expect(formatOnlyDistance('12.30')).toBe('12.30 km')
  for (const none of [0, '', undefined]) expect(formatOnlyDistance(none)).toBe('')
})

import { expect, test } from 'vitest'
import { readJson, withoutAbsent } from './readJson'

const read = (value: unknown) => readJson(JSON.stringify(value))

test('null and empty texts are read as undefined, so that they still clear an older value', () => {
  const sent = {
    id: 5,
    notes: '',
    user: null,
    place: { address: '' },
    way_points: ['', null, { address: '' }],
  }
  const expected = {
    id: 5,
    notes: undefined,
    user: undefined,
    place: { address: undefined },
    way_points: [{ address: undefined }],
  }
  expect(read(sent)).toStrictEqual(expected)
  expect(withoutAbsent(read(sent))).toStrictEqual({ id: 5, place: {}, way_points: [{}] })
  for (const nothing of [null, '']) expect(withoutAbsent(read(nothing))).toBeUndefined()
})

test.each([
  ['1,204.50', '1204.50'],
  ['-12,204', '-12204'],
  ['1,20,450.00', '120450.00'],
  ['1,204,', '1,204,'],
  ['1,2', '1,2'],
  ['48.1,11.5', '48.1,11.5'],
  ['Pier 1,204', 'Pier 1,204'],
])('an amount of "%s" is read as "%s"', (sent, amount) => {
  expect(read({ amount: sent })).toEqual({ amount })
})

test.each(['active_vehicle_type_id', 'service_type_ids', 'field_value', 'message', 'notes'])(
  '%s keeps its commas',
  name => {
    expect(read({ [name]: '1,204' })).toEqual({ [name]: '1,204' })
  },
)

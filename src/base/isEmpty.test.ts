import { expect, test } from 'vitest'
import { isEmpty } from './isEmpty'

test.each([undefined, null, '', [], {}, 0, 7, true])('%j is empty', value => {
  expect(isEmpty(value)).toBe(true)
})

test.each([' ', [undefined], { id: undefined }])('%j is not', value => {
  expect(isEmpty(value)).toBe(false)
})

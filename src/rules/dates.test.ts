import dayjs from 'dayjs'
import 'dayjs/locale/es'
import 'dayjs/locale/ar'
import { afterEach, expect, test } from 'vitest'
import { type DateValue, formatDate, formatDateForceEn, timeOf } from './dates'

afterEach(() => {
  dayjs.locale('en')
})

const afternoon = new Date(2026, 2, 4, 15, 7, 9)
const seconds = afternoon.getTime() / 1000

test.each<[name: string, value: DateValue, isUnix: boolean]>([
  ['seconds', seconds, true],
  ['seconds as text', String(seconds), true],
  ['seconds where a date text is expected', seconds, false],
  ['seconds as text where a date text is expected', String(seconds), false],
  ['milliseconds', afternoon.getTime(), true],
  ['milliseconds as text', String(afternoon.getTime()), false],
  ['a text of the server', '2026-03-04 15:07:09', false],
  ['a date', afternoon, false],
])('a moment given as %s is read correctly', (_name, value, isUnix) => {
  expect(formatDate(value, "dddd, DD MMM'YY HH:mm", isUnix)).toBe("Wednesday, 04 Mar'26 15:07")
  expect(formatDate(value, '', isUnix)).toBe('Wed, Mar 04 03:07 PM')
  expect(timeOf(value)).toBe(afternoon.getTime())
})

test('a number above 10000000000 is read as milliseconds, and any other as seconds', () => {
  expect(formatDate(10_000_000_000, 'YYYY')).toBe('2286')
  expect(formatDate(10_000_000_001, 'YYYY')).toBe('1970')
})

test('a pattern may have "yyyy" for the year', () => {
  expect(formatDate(seconds, 'hh:mm A, DD MMM yyyy')).toBe('03:07 PM, 04 Mar 2026')
})

test('dates are in the driver’s language, but those for the server are in English', () => {
  dayjs.locale('es')
  expect(formatDate(seconds, 'DD MMM')).toBe('04 mar')
  expect(formatDateForceEn(seconds, 'DD MMM, hh:mm A')).toBe('04 Mar, 03:07 PM')
  dayjs.locale('ar')
  expect(formatDateForceEn(seconds, 'YYYY-MM-DD')).toBe('2026-03-04')
})

test.each([undefined, null, '', 'soon'])('%j is no date and gives an empty text', value => {
  expect(formatDate(value)).toBe('')
  expect(formatDate(value, '', false)).toBe('')
})

test('an Arabic date keeps its own order within an English line', () => {
  dayjs.locale('ar')
  document.body.textContent = `Achieved On : ${formatDate(seconds, 'DD MMM YYYY hh:mm')}`
  const line = document.body.firstChild as Text
  const placeOf = (part: string) => {
    const range = document.createRange()
    range.setStart(line, line.data.indexOf(part))
    range.setEnd(line, line.data.indexOf(part) + part.length)
    return range.getBoundingClientRect().x
  }
  const places = ['04', 'مارس', '2026', '03:07'].map(placeOf)
  expect(places).toEqual(places.toSorted((one, other) => other - one))
  document.body.replaceChildren()
})

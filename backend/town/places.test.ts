/*
 * Tests that addresses, names and search results agree with each other on the town's real streets
 * and places. Expected values follow from the grid, so a renamed street or a new place can change
 * them.
 */
import { expect, test } from 'vitest'
import { drive } from './directions.ts'
import { addressOf, findPlace, searchPlaces } from './places.ts'
import { corner } from './streets.ts'
import { placeAt, town } from './town.ts'
import { townPlaces } from './townPlaces.ts'

const namesOf = (text: string, near = town) => searchPlaces(text, near).map(place => place.primary_text)

test('an address leads back to its house', () => {
  const place = placeAt(corner(-2.3, -3))
  const address = addressOf(place)
  expect(address).toMatch(/^\d{3,4} Dove Street, /)
  const house = findPlace(address?.split(',')[0] ?? '')
  // A house number stands for a hundredth of a block, under two metres here, so rounding down
  // stays within the limit.
  expect(house && drive(place, house).distance).toBeLessThan(5)
})

test('a place at sea has no address', () => {
  expect(addressOf({ latitude: 30.2, longitude: -40 })).toBeUndefined()
  expect(townPlaces.filter(place => !addressOf(place))).toEqual([])
})

test('finds places and houses by a part of their names, the nearest first', () => {
  // Thirteen rows and thirteen columns are called Street; the outer ones are called Road.
  expect(namesOf('stre')).toHaveLength(26)
  expect(namesOf(' 210 thist')).toEqual(['210 Thistle Street'])
  const [hotel, hospital] = ['Lighthouse Hotel', 'General Hospital']
  expect(namesOf('ho', findPlace(String(hotel)))[0]).toBe(hotel)
  expect(namesOf('ho', findPlace(String(hospital)))[0]).toBe(hospital)
  expect(namesOf('')).toEqual([])
  // House 9999 would be in block 99, which no street has.
  expect(namesOf('9999 thistle')).toEqual([])
})

/*
 * Renders the address list and checks which places appear in which order, and how high a long
 * address gets.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TripAddressView } from './TripAddressView'

const wayPoints = [{ address: 'Market 3' }, { address: 'Quay 1' }]

// Way points stand between pickup and drop-off. An empty drop-off gives no row at all, so three
// places remain instead of four.
test.each([
  ['Station', ['Mill Lane', 'Market 3', 'Quay 1', 'Station']],
  ['', ['Mill Lane', 'Market 3', 'Quay 1']],
])('with the drop-off "%s" the places are %j', async (toAddress, places) => {
  await render(<TripAddressView fromAddress="Mill Lane" toAddress={toAddress} wayPoints={wayPoints} />)
  const shown = page.getByRole('listitem').elements()
  expect(shown.map(place => place.textContent)).toEqual(places)
})

test('nothing of a third line shows beneath a long address, however small its letters are', async () => {
  const textStyle = { fontSize: 12, lineHeight: 14 }
  await render(<TripAddressView fromAddress={'Mill Lane, '.repeat(50)} toAddress="" textStyle={textStyle} />)
  const address = page.getByText('Mill Lane').element()
  // Two lines of 14 make 28; a filled row would be at least 48 high.
  expect(address.getBoundingClientRect().height).toBeCloseTo(28)
})

/*
 * Builds the list of vendors once, when the module loads, by matching town places with baskets by
 * name. A place without a basket is left out, and a basket whose name matches no place has no
 * effect.
 */
import { addressOf } from '../../town/places.ts'
import { townPlaces } from '../../town/townPlaces.ts'

export type Item = ReturnType<typeof item>

/**
 * The casts leave room for a variant and options, which the stew adds by spreading. A variant's
 * price is text and an option's is a number. The stew costs 2 * (4.5 + 1.5 + 0.5) = 13.
 */
const item = (name: string, quantity: number, item_price: number) => ({
  quantity,
  item_price,
  product_details: { name, image: '' },
  variant: null as { name: string; price: string } | null,
  options: [] as { option_value: string; option_price: number }[],
})

/** The items that are ordered from each vendor. */
const baskets: Record<string, Item[]> = {
  'The Copper Pot': [
    {
      ...item('Lentil stew', 2, 4.5),
      variant: { name: 'Large', price: '1.5' },
      options: [{ option_value: 'Flatbread', option_price: 0.5 }],
    },
    item('Lemonade', 1, 2),
  ],
  'Corner Bakery': [item('Rye loaf', 1, 3.5), item('Cinnamon bun', 4, 1.25)],
  'Green Basket Grocery': [item('Apples', 6, 0.5), item('Milk', 2, 1.5), item('Rice', 1, 2.5)],
  'Noodle Garden': [item('Noodle soup', 1, 8), item('Spring roll', 3, 1.5)],
}

const FIRST_ID = 2001

/**
 * The ids are numbered after the filter, from 2001 up, so a change in the order of the town's
 * places can change them.
 */
export const vendors = townPlaces
  .filter(({ name }) => name in baskets)
  .map(({ name, latitude, longitude }, index) => ({
    place: { name, latitude, longitude },
    basket: baskets[name] ?? [],
    /** The vendor's record in the form in which the application reads it. */
    record: {
      user_id: FIRST_ID + index,
      vendor_id: FIRST_ID + index,
      title: name,
      address: addressOf({ latitude, longitude }) ?? '',
      logo: '',
      latitude,
      longitude,
    },
  }))

export type Vendor = (typeof vendors)[number]

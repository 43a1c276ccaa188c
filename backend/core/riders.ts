/*
 * Keeps the riders of each world, samples and street passengers alike, and answers what drivers
 * ask about them. Lookups by id or phone search both lists through one joined view, so a guest can
 * be found as soon as he is added. The routes look the rider up first and share one refusal if
 * there is none.
 */
import { problem, success } from './http.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

/** A rider of the sample company. */
export type Rider = ReturnType<typeof ridersIn>[number]

const samples = [
  { first_name: 'Rosa', last_name: 'Delgado', is_verified: 'Y', trips: 41, stars: [5, 5, 4], balance: 2 },
  { first_name: 'Sam', last_name: 'Whitlock', is_verified: 'N', trips: 0, stars: [], balance: 0 },
  { first_name: 'Tara', last_name: 'Iyer', is_verified: 'Y', trips: 7, stars: [4, 3], balance: 500 },
]

/**
 * The stars are copied for each world, because a rating pushed into a shared array would show up
 * in every other world. Ids follow the order of the samples: Rosa is 1001, Sam 1002 and Tara 1003.
 */
export const ridersIn = perWorld(() =>
  samples.map(({ trips, stars, balance, ...person }, index) => ({
    /** The record that drivers see. */
    user: {
      id: 1001 + index,
      ...person,
      image: '',
      dial_code: '+1',
      phone_number: String(2_025_550_151 + index),
    },
    /** The number of completed trips. */
    trips,
    stars: [...stars],
    /** The balance of his wallet. */
    balance,
  })),
)

/** Passengers from the street. The company keeps a record of them, but they never ask for a ride themselves. */
const guestsIn = perWorld((): Rider[] => [])

/**
 * The array is new on each call, but the riders in it are the stored objects, so changes to a
 * rider that was found last.
 */
const everybodyIn = (world: World) => [...ridersIn(world), ...guestsIn(world)]

/**
 * Ids are compared as text, because a call may bring "1001" where the record holds the number
 * 1001.
 */
export const riderOf = (world: World, id: unknown) =>
  everybodyIn(world).find(({ user }) => String(user.id) === String(id))

/**
 * Both parts must match exactly, with the dial code written as "+1" and the number as text.
 * Samples are searched before guests.
 */
export const riderWithPhone = (world: World, { dial_code, phone_number }: Record<string, unknown>) =>
  everybodyIn(world).find(({ user }) => user.dial_code === dial_code && user.phone_number === phone_number)

export function addGuest(
  world: World,
  person: Pick<Rider['user'], 'first_name' | 'dial_code' | 'phone_number'>,
): Rider {
  // The id comes from the number of guests so far, 2001 for the first, so ids stay unique only
  // while guests are never removed.
  const user = { id: 2001 + guestsIn(world).length, ...person, last_name: '', is_verified: 'N', image: '' }
  const guest = { user, trips: 0, stars: [], balance: 0 }
  guestsIn(world).push(guest)
  return guest
}

const nobody = problem(403, 'No rider of the company has this number')

/** What a driver can ask about his riders. */
export const riderRoutes: Route[] = [
  ...['trip', 'rental'].map(
    (server): Route => ({
      method: 'GET',
      path: `v3.2/${server}/count`,
      needs: ['user_type', 'user_id'],
      isAboutRider: true,
      answer(world, { params }) {
        const rider = riderOf(world, params.user_id)
        // The test is on the rider and not on the count, so Sam gets a success with 0.
        return rider ? success({ count: rider.trips }) : nobody
      },
    }),
  ),
  {
    method: 'POST',
    path: 'v3.2/trip/user_rating',
    needs: ['user_id', 'service_type'],
    isAboutRider: true,
    answer(world, { params }) {
      const rider = riderOf(world, params.user_id)
      if (!rider) return nobody
      // This is the sum and not the average: Rosa's 5, 5 and 4 give 14, sent with a count of 3.
      // The initial 0 matters, since reducing an empty list without it would throw.
      const total_rating = rider.stars.reduce((sum, stars) => sum + stars, 0)
      return success({ rating: { total_rating, no_of_rating: rider.stars.length } })
    },
  },
]

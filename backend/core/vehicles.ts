/*
 * Says which vehicle types each service takes and which of them a driver offers, and answers calls
 * about both. The order in the table of services carries meaning: the first type is the primary
 * one, which a driver cannot drop. Only his choice among the others is stored, under the service's
 * number, and the full offer is put together again on each reading. The routes for reading and
 * changing the offer share one path and both answer from that same calculation.
 */
import { type Driver, perDriver, worksFor } from './drivers.ts'
import { problem, refusal, success } from './http.ts'
import type { Route } from './Route.ts'
import { type ByService, SERVICE } from './services.ts'

/** The kinds of vehicles that the company runs. */
const standard = { id: 1, title: 'Standard' }
const comfort = { id: 2, title: 'Comfort' }
const courier = { id: 3, title: 'Courier' }
const van = { id: 4, title: 'Van' }
const vehicleTypes = [standard, comfort, courier, van]

/** The vehicle types of each service. A driver of the service always offers the first one. */
const typesByService: Record<number, typeof vehicleTypes | undefined> = {
  [SERVICE.taxi]: [standard, comfort],
  [SERVICE.rental]: [standard, comfort],
  [SERVICE.food]: [courier],
  [SERVICE.parcel]: [courier, van],
  [SERVICE.cargo]: [van],
} satisfies ByService<typeof vehicleTypes>

/**
 * Takes the number or its text, so "1" from a path works too. An unknown service gives an empty
 * list.
 */
export const typesFor = (service: unknown) => typesByService[Number(service)] ?? []

export const vehicleTypeTitle = (id: number): string => vehicleTypes.find(type => type.id === id)?.title ?? ''

/** The vehicle types that a driver offers for a service: always the first one, and the others if he wants. */
export function offerOf(driver: Driver, service: number): number[] {
  // Without a vehicle, or without the right to work the service, nothing is offered, whatever has
  // been stored.
  if (!driver.vehicle || !worksFor(driver, service)) return []
  const [primary, ...others] = typesFor(service).map(({ id }) => id)
  // A driver who has never chosen offers everything: for taxi that is 1 and 2. A stored empty list
  // is a choice as well and is kept by "??", so he then offers only 1.
  const offered = driver.work.offers.get(service) ?? others
  return primary === undefined ? [] : [primary, ...offered]
}

/**
 * Derived from the driver's id, so it needs no storage: driver 1 has vehicle 501. It exists even
 * if he has no vehicle, so callers check that first.
 */
export const vehicleIdOf = ({ user }: Driver) => 500 + user.id

/** The details of the driver's vehicle, except for its plate. */
export const vehicleDetailsOf = perDriver(() => ({
  brand_name: 'Sample',
  model_name: 'Saloon',
  manufacturer: '2022',
  color: 'White',
  image: '',
}))

/**
 * Without "as const" the method would widen to any string once it is spread into a route.
 */
const ask = { method: 'GET' } as const
const offers = 'v3.2/driver/vehicle_types/:driver_id/:service'

/** Answers calls about the driver's vehicle and the types of vehicles. */
export const vehicleRoutes: Route[] = [
  {
    ...ask,
    path: 'v3.2/vehicle/assign/:driver_id',
    answer: (_world, _request, driver) => success(driver.vehicle ? { vehicle_id: vehicleIdOf(driver) } : {}),
  },
  {
    ...ask,
    path: 'v3.2/vehicle/details/:vehicle_id',
    answer(_, { params }, driver) {
      // The plate is tested first, because the id alone would also match for a driver who has no
      // vehicle.
      const isOwn = driver.vehicle && String(params.vehicle_id) === String(vehicleIdOf(driver))
      if (!isOwn) return problem(403, 'This is the vehicle of another driver')
      return success({
        vehicle_id: vehicleIdOf(driver),
        vehicle_type_id: 1,
        vehicle_type_name: 'Standard',
        number_plate: driver.vehicle,
        ...vehicleDetailsOf(driver),
      })
    },
  },
  {
    ...ask,
    path: 'v3.2/vehicle/type/detail/:vehicle_type_id',
    answer(_, { params }) {
      const type = vehicleTypes.find(({ id }) => String(id) === String(params.vehicle_type_id))
      return type ? success({ type: type.title }) : refusal('There is no such vehicle type')
    },
  },
  {
    ...ask,
    path: offers,
    answer(_, { params }, driver) {
      // The stored choice is looked up by number in a map, so the text from the path must be
      // converted here.
      const active = offerOf(driver, Number(params.service))
      return success({
        vehicle_type_list: typesFor(params.service).map(({ id, title }, index) => ({
          vehicle_type_id: id,
          title,
          is_default: index === 0 ? 'Y' : 'N',
          is_active: active.includes(id) ? 'Y' : 'N',
        })),
      })
    },
  },
  {
    method: 'PUT',
    path: offers,
    needs: ['vehicle_type_ids'],
    answer(_, { params }, driver) {
      // Empty pieces are dropped, because an empty text would otherwise become the id 0 and be
      // refused.
      const chosen = String(params.vehicle_type_ids).split(',').filter(Boolean).map(Number)
      const [primary, ...others] = typesFor(params.service).map(({ id }) => id)
      // One id that the service does not take refuses the whole call, before anything is stored.
      // Text that is no number becomes NaN, which matches nothing.
      if (!chosen.every(id => id === primary || others.includes(id)))
        return refusal('These vehicles do not work this service')
      // Filtering the table's list, and not the driver's, removes the primary type and duplicates
      // and keeps the table's order. For taxi, "2,1,2" stores just 2.
      driver.work.offers.set(
        Number(params.service),
        others.filter(id => chosen.includes(id)),
      )
      // The answer is the resulting offer and may differ from the request: a taxi driver who sends
      // only "2" gets "1,2" back.
      return success({ vehicle_type_ids: offerOf(driver, Number(params.service)).join() })
    },
  },
]

import { SERVICE } from './services.ts'
import type { World } from './World.ts'
import { perWorld, stateFor } from './World.ts'

/** This password only guards sample drivers, who exist as long as the local back end runs. */
const PASSWORD = 'drive#1234'

/** Whether the driver has paid for his requests: a plan that runs, one that has run out, or none. */
export type Plan = 'runs' | 'expired' | 'none'

/** What may keep the driver from working. */
type Conditions = { plan?: Plan; isLimitCrossed?: boolean }

/** Which services a driver may work, and when he is online. */
const newWork = ({ plan = 'runs', isLimitCrossed = false }: Conditions = {}) => ({
  /** The codes of his services. */
  services: Object.values<number>(SERVICE),
  /**
   * The further vehicle types that he offers for each service, besides the service's first one. Without an entry he
   * offers them all.
   */
  offers: new Map<number, number[]>(),
  /** The state of his subscriptions, as it was at first or was last set at the desk. */
  plan,
  /** He owes the company more than it allows. */
  isLimitCrossed,
  /** The services for which he is online; none while he is offline. */
  online: [] as number[],
  /** The seconds that he was online on each date, as his phone has counted them. */
  hours: {} as Record<string, number>,
})

/** A driver of the sample company, with data that only the platform has. */
export type Driver = ReturnType<typeof newDriver>

type Sample = {
  first_name: string
  last_name: string
  password?: string
  is_active?: 0 | 1
  is_blocked?: 0 | 1
  /** The company has let him in, after the last step of his registration. */
  isRegistered?: boolean
  vehicle?: string
  /** His car stands outside the region in which the company works. */
  isAbroad?: boolean
  conditions?: Conditions
}

const samples: Sample[] = [
  { first_name: 'Ada', last_name: 'Marsh', vehicle: 'SMP 101' },
  { first_name: 'Ben', last_name: 'Okoro', vehicle: 'SMP 102', password: '' },
  { first_name: 'Carla', last_name: 'Ruiz', vehicle: 'SMP 103', is_blocked: 1 },
  { first_name: 'Dov', last_name: 'Lind', vehicle: 'SMP 104', is_active: 0 },
  { first_name: 'Eva', last_name: 'Novak' },
  // The company has not checked and activated him yet.
  { first_name: 'Farid', last_name: 'Amani', is_active: 0, isRegistered: false },
  { first_name: 'Greta', last_name: 'Holm', vehicle: 'SMP 107', conditions: { plan: 'none' } },
  { first_name: 'Hana', last_name: 'Sato', vehicle: 'SMP 108', conditions: { isLimitCrossed: true } },
  { first_name: 'Ivo', last_name: 'Petrov', vehicle: 'SMP 109', isAbroad: true },
]

const SAMPLE_AGE = 400 * 24 * 60 * 60_000

const newDriver = ({ first_name, last_name, conditions, ...sample }: Sample, index: number) => ({
  password: PASSWORD,
  is_active: 1,
  is_blocked: 0,
  isRegistered: true,
  vehicle: undefined,
  isAbroad: false,
  isDeleted: false,
  /** He was already with the company when the back end started. */
  isSample: index < samples.length,
  ...sample,
  /** His account as the application sees it. */
  user: {
    id: index + 1,
    first_name,
    last_name,
    email: `${first_name.toLowerCase()}@example.com`,
    dial_code: '+1',
    phone_number: String(2_025_550_101 + index),
    image: '',
    created_date: new Date(Date.now() - (index < samples.length ? SAMPLE_AGE : 0)).toISOString(),
    language: undefined as unknown,
  },
  details: { operator_id: '', gender: '', address: `${index + 1} Harbour Street` },
  work: newWork(conditions),
})

export const driversIn = perWorld((): Driver[] => samples.map(newDriver))

export function addDriver(world: World, newcomer: Sample): Driver {
  const drivers = driversIn(world)
  const driver = newDriver(newcomer, Math.max(...drivers.map(({ user }) => user.id)))
  drivers.push(driver)
  return driver
}

export const worksFor = ({ work }: Driver, service: number): boolean => work.services.includes(service)

/** The state of a module, separate for each driver. */
export const perDriver = <State>(create: (driver: Driver) => State) => stateFor(create)

/** The driver that a field of the desk names. */
export function driverWithId(world: World, id: unknown): Driver {
  const driver = driversIn(world).find(({ user }) => String(user.id) === String(id))
  if (!driver) throw new Error(`There is no driver ${id}`)
  return driver
}

/** Says what keeps the driver from working. If there are several reasons, the first one counts. */
export function stateOf(driver: Driver): string {
  const { isRegistered, is_blocked, is_active, password, vehicle, isAbroad, work } = driver
  if (driver.isDeleted) return 'deleted'
  if (!isRegistered) return 'not let in yet'
  if (is_blocked) return 'blocked'
  if (!is_active) return 'inactive'
  if (!password) return 'no password yet'
  if (!vehicle) return 'no vehicle'
  if (work.plan !== 'runs') return work.plan === 'none' ? 'no plan' : 'plan expired'
  if (work.isLimitCrossed) return 'credit limit crossed'
  return isAbroad ? 'outside the region' : 'ready'
}

/** Guards nothing but sample drivers, who live as long as the local back end runs. */
const PASSWORD = 'drive#1234'

/** A driver of the sample company, with what only the platform knows of him. */
export type Driver = ReturnType<typeof newDriver>

type Sample = {
  first_name: string
  last_name: string
  password?: string
  is_active?: 0 | 1
  is_blocked?: 0 | 1
  /** The steps after the account itself: bank, documents, vehicle. */
  isRegistered?: boolean
  vehicle?: string
}

const samples: Sample[] = [
  { first_name: 'Ada', last_name: 'Marsh', vehicle: 'SMP 101' },
  { first_name: 'Ben', last_name: 'Okoro', vehicle: 'SMP 102', password: '' },
  { first_name: 'Carla', last_name: 'Ruiz', vehicle: 'SMP 103', is_blocked: 1 },
  { first_name: 'Dov', last_name: 'Lind', vehicle: 'SMP 104', is_active: 0 },
  { first_name: 'Eva', last_name: 'Novak' },
  // Nobody has checked and activated him yet.
  { first_name: 'Farid', last_name: 'Amani', is_active: 0, isRegistered: false },
]

const newDriver = ({ first_name, last_name, ...sample }: Sample, index: number) => ({
  password: PASSWORD,
  is_active: 1,
  is_blocked: 0,
  isRegistered: true,
  vehicle: undefined,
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
    language: undefined as unknown,
  },
  details: { operator_id: '', gender: '', address: `${index + 1} Harbour Street` },
})

export const newDrivers = (): Driver[] => samples.map(newDriver)

/** What keeps him from working, the first thing first. */
export function stateOf({ isRegistered, is_blocked, is_active, password, vehicle }: Driver): string {
  if (!isRegistered) return 'registration unfinished'
  if (is_blocked) return 'blocked'
  if (!is_active) return 'inactive'
  if (!password) return 'no password yet'
  return vehicle ? 'ready' : 'no vehicle'
}

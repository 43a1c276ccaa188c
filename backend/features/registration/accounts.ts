/*
 * Lets somebody without an account look up operational areas and operators, ask whether a phone
 * number or email is taken, and then create the account. Creation needs a fresh entry for the
 * number in provenPhones, which belongs to the shared sign-in state, and uses it up. The driver
 * added is neither registered nor active, so he starts as a newcomer.
 */
import { randomUUID } from 'node:crypto'
import { companyIn } from '../../core/company.ts'
import { addDriver, driversIn } from '../../core/drivers.ts'
import { type Reply, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { isFresh, phoneOf, signInsIn } from '../../core/signIns.ts'
import { userRecordOf } from '../../core/users.ts'
import { perWorld, type World } from '../../core/World.ts'

const TAKEN = 402
const OPERATOR = 4

/**
 * Each operational area is a separate company with a key of its own. The platform accepts these keys as soon as a phone
 * has asked for the list of the areas.
 */
const areasIn = perWorld(world => {
  const company = companyIn(world)
  // In a company with the id 7 the areas get the ids 71 and 72.
  const areas = ['Old Town', 'Harbour'].map((company_name, index) => ({
    company_id: Number(company.id) * 10 + index + 1,
    company_name,
    company_uuid: randomUUID().replaceAll('-', ''),
  }))
  company.apiKeys.push(...areas.map(({ company_uuid }) => company_uuid))
  return areas
})

const operators = [
  { id: 801, first_name: 'Nora', last_name: 'Quinn' },
  { id: 802, first_name: 'Town Fleet' },
]

/**
 * Compares the phone first and the email second, and gives undefined when both are free. phoneOf
 * is applied to the stored user and to the params alike, so both sides have the same form. Only
 * the phone's refusal carries the code TAKEN.
 */
function refusalIfTaken(world: World, params: Record<string, unknown>): Reply | undefined {
  const users = driversIn(world).map(({ user }) => user)
  const email = String(params.email ?? '').toLowerCase()
  if (users.some(user => phoneOf(user) === phoneOf(params)))
    return refusal('This mobile number is already registered', TAKEN)
  // An empty email is not compared, so several drivers may register without one.
  if (email && users.some(user => user.email.toLowerCase() === email))
    return refusal('This email is already registered')
  return undefined
}

const phone = ['dial_code', 'phone_number']

/** The first step of the registration, in which a newcomer gets an account. */
export const accountRoutes: Route[] = [
  {
    method: 'GET',
    for: 'application',
    path: 'v3.2/base/operational_area',
    needs: ['company_id'],
    // A foreign company id gets an empty list rather than an error.
    answer: (world, { params }) =>
      success({ list: String(params.company_id) === companyIn(world).id ? areasIn(world) : [] }),
  },
  {
    method: 'GET',
    for: 'application',
    path: 'v3.2/auth/user',
    needs: ['company_id', 'user_type'],
    answer: (_, { params }) => success({ users: Number(params.user_type) === OPERATOR ? operators : [] }),
  },
  {
    method: 'POST',
    for: 'application',
    path: 'v3.2/auth/verify_user',
    needs: [...phone, 'user_type'],
    answer: (world, { params }) => refusalIfTaken(world, params) ?? success(),
  },
  {
    method: 'POST',
    for: 'application',
    path: 'v3.2/auth/user',
    needs: [...phone, 'first_name', 'last_name', 'password', 'user_type', 'device_type', 'device_info'],
    answer(world, { params }) {
      const { provenPhones, proofs } = signInsIn(world)
      // This repeats the check of verify_user, since a caller may skip that route or the number
      // may be taken in between. It comes before the proof is deleted, so a refusal here leaves
      // the proof usable.
      const taken = refusalIfTaken(world, params)
      if (taken) return taken
      if (!isFresh(provenPhones.get(phoneOf(params)))) return refusal('A code must come first')
      // The proof is spent here, so a second account needs a new code.
      provenPhones.delete(phoneOf(params))

      const texts = (...names: string[]) =>
        Object.fromEntries(names.map(name => [name, String(params[name] ?? '')]))
      const driver = addDriver(world, {
        first_name: String(params.first_name),
        last_name: String(params.last_name),
        password: String(params.password),
        is_active: 0,
        isRegistered: false,
      })
      // texts turns whatever the request left out into an empty string. refusalIfTaken calls
      // toLowerCase on each user's email and relies on finding a string there.
      Object.assign(driver.user, texts(...phone, 'email', 'image'))
      Object.assign(driver.details, texts('operator_id', 'gender', 'address'))
      proofs.set(driver, { by: 'registration', time: Date.now() })
      return success({ user: userRecordOf(world, driver) })
    },
  },
]

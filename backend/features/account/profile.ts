import { type Driver, driversIn, perDriver } from '../../core/drivers.ts'
import { type ApiRequest, type Reply, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { isFresh, phoneOf, signInsIn } from '../../core/signIns.ts'
import { userRecordOf } from '../../core/users.ts'
import type { World } from '../../core/World.ts'

type Params = ApiRequest['params']

const TAKEN = 1002

/** When the driver last proved that he knows his password. */
const passwordCheckOf = perDriver(() => ({ time: 0 }))

const picked = (params: Params, ...names: string[]) =>
  Object.fromEntries(Object.entries(params).filter(([name]) => names.includes(name)))

/**
 * Changes the phone number of an account. The token alone is not enough: shortly before, the driver must have entered
 * his password, and a code that was sent to this very number.
 */
function changeNumber(world: World, driver: Driver, params: Params): Reply | undefined {
  const phone = { dial_code: String(params.dial_code), phone_number: String(params.phone_number) }
  const { provenPhones } = signInsIn(world)
  if (!isFresh(passwordCheckOf(driver)) || !isFresh(provenPhones.get(phoneOf(phone))))
    return refusal('Your password and a code for the new number must come first')
  if (driversIn(world).some(({ user }) => phoneOf(user) === phoneOf(phone)))
    return refusal('This mobile number is already registered', TAKEN)
  provenPhones.delete(phoneOf(phone))
  passwordCheckOf(driver).time = 0
  Object.assign(driver.user, phone)
  return undefined
}

/** Deletes the account. Its id is never used again, but the phone number and the e-mail address are free. */
function deleteAccount(world: World, driver: Driver): void {
  const { tokens } = signInsIn(world)
  for (const [token, owner] of tokens) if (owner === driver) tokens.delete(token)
  Object.assign(driver, { isDeleted: true, is_active: 0, password: '' })
  Object.assign(driver.user, { phone_number: '', email: '' })
  driver.work.online = []
}

/** What a driver can read and change about himself. */
export const profileRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/driver/:driver_id',
    answer: (_world, _request, { details }) => success(details),
  },
  {
    method: 'PUT',
    path: 'v3.2/auth/user/:user_id',
    answer(world, { params }, driver) {
      const refused =
        ('phone_number' in params || 'dial_code' in params) && changeNumber(world, driver, params)
      if (refused) return refused
      Object.assign(
        driver.user,
        picked(params, 'first_name', 'last_name', 'email', 'image', 'language', 'chat_id'),
      )
      Object.assign(driver.details, picked(params, 'address', 'gender'))
      if (Number(params.is_deleted) === 1) deleteAccount(world, driver)
      return success({ user: userRecordOf(world, driver) })
    },
  },
  {
    method: 'POST',
    path: 'v3.2/auth/check_password',
    needs: ['user_id', 'password'],
    answer(_, { params }, driver) {
      if (!driver.password || params.password !== driver.password) return refusal('This is not your password')
      passwordCheckOf(driver).time = Date.now()
      return success({ id: driver.user.id })
    },
  },
  {
    method: 'POST',
    path: 'v3.2/auth/change_password',
    needs: ['user_id', 'old_password', 'new_password'],
    answer(_, { params }, driver) {
      if (params.old_password !== driver.password) return refusal('This is not your old password')
      driver.password = String(params.new_password)
      return success()
    },
  },
]

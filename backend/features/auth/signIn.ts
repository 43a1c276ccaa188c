/*
 * Signs drivers in by two steps. A correct password or code first stores a proof for the driver;
 * asking for a token or setting a password then uses that proof up. Codes, proofs, proven numbers
 * and tokens all lie in signInsIn(world), which the profile routes share. One route gives a token
 * by id alone, in worlds with a certain company id.
 */
import { randomBytes, randomInt } from 'node:crypto'
import { jump, phoneIn } from '../../core/car.ts'
import type { Driver } from '../../core/drivers.ts'
import { driversIn } from '../../core/drivers.ts'
import { refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { riderWithPhone } from '../../core/riders.ts'
import type { Proof } from '../../core/signIns.ts'
import { isFresh, phoneOf, signInsIn } from '../../core/signIns.ts'
import { userRecordOf } from '../../core/users.ts'
import type { World } from '../../core/World.ts'
import { abroad, town } from '../../town/town.ts'

const UNKNOWN_USER = 1001
const INVALID_CREDENTIALS = 1004
const BLOCKED = 1005

type Params = Record<string, unknown>

const ownerOf = (world: World, params: Params) =>
  driversIn(world).find(({ user }) => phoneOf(user) === phoneOf(params))

/**
 * Ids are compared as text, so it does not matter whether the request carries a number or a
 * string.
 */
const driverNamed = (world: World, { user_id }: Params) =>
  driversIn(world).find(({ user }) => String(user.id) === String(user_id))

/**
 * Uses up the driver's proof and tells how it was gained, or gives undefined if there is none or
 * it is too old. The proof is deleted before it is judged, so it is spent even when the caller
 * then refuses: a password proof offered to set_password is lost.
 */
function takeProof(world: World, driver: Driver): Proof['by'] | undefined {
  const { proofs } = signInsIn(world)
  const proof = proofs.get(driver)
  proofs.delete(driver)
  return isFresh(proof) ? proof?.by : undefined
}

/**
 * A deleted account is barred too, since deleting sets is_active to 0.
 */
const isBarred = ({ is_blocked, is_active }: Driver) => !!is_blocked || !is_active

/**
 * The token is stored together with its type, in the form of an authorization header, because
 * logout deletes it by that very header. Earlier tokens of the driver stay valid, so he can have
 * several sessions.
 */
function newToken(world: World, driver: Driver, type: 'Bearer' | 'Token'): string {
  const token = randomBytes(24).toString('base64url')
  signInsIn(world).tokens.set(`${type} ${token}`, driver)
  return token
}

const phone = ['dial_code', 'phone_number']
const post = { method: 'POST', for: 'application' } as const

/**
 * Brings the car to where the driver works, because the phone lies in it. If the last driver has left it outside the
 * region, the next one gets it back in the town.
 */
function bringCar(world: World, { isAbroad }: Driver): void {
  const phone = phoneIn(world)
  if (isAbroad) {
    jump(world, abroad)
    // Remembers which car went abroad, not merely that one did. A driver who works at home moves
    // the car to the town only while the phone still belongs to that same car.
    phone.leftAbroad = phone.car
  } else if (phone.leftAbroad === phone.car) jump(world, town)
}

/** The application first proves by a password or a code who the driver is. Then it gets a token for him. */
export const signInRoutes: Route[] = [
  {
    ...post,
    path: 'v3.2/auth/check_phone',
    needs: [...phone, 'user_type'],
    // Type 3 looks among the riders and type 2 among the drivers. Any other type gets the same
    // refusal as an unknown number.
    answer(world, { params }) {
      const rider = Number(params.user_type) === 3 && riderWithPhone(world, params)?.user
      if (rider) return success({ id: rider.id, first_name: rider.first_name, is_active: 1, is_blocked: 0 })
      const driver = Number(params.user_type) === 2 && ownerOf(world, params)
      if (!driver) return refusal('Nobody has this number', UNKNOWN_USER)
      const { user, is_active, is_blocked, password } = driver
      const { id, first_name } = user
      // Tells the application whether there is a password without revealing it.
      return success({ id, first_name, is_active, is_blocked, password: password && 'set' })
    },
  },
  {
    ...post,
    path: 'v3.2/auth/login',
    needs: [...phone, 'password', 'user_type', 'device_id', 'device_info', 'device_type'],
    answer(world, { params }) {
      const driver = ownerOf(world, params)
      // An unknown number, a driver without a password and a wrong password all get the same
      // answer.
      if (!driver?.password || driver.password !== params.password)
        return refusal('Number and password do not belong together', INVALID_CREDENTIALS)
      // Comes after the password check, so only someone who knows the password learns that the
      // driver is barred.
      if (isBarred(driver)) return refusal('This driver may not sign in', BLOCKED)
      // There is at most one proof for each driver; a new one replaces the last.
      signInsIn(world).proofs.set(driver, { by: 'password', time: Date.now() })
      return success({ user: userRecordOf(world, driver) })
    },
  },
  {
    ...post,
    path: 'v3.2/auth/send_otp',
    needs: phone,
    answer(world, { params }) {
      // The draw runs from 0 to 9999 and is padded to four digits, so 42 becomes 0042.
      const code = String(randomInt(10_000)).padStart(4, '0')
      // A second request for the same number replaces the first code. The number need not belong
      // to anyone, because a driver may be about to change to it.
      signInsIn(world).codes.set(phoneOf(params), { code, time: Date.now() })
      world.log.add('message', `${code} is your code`, { to: phoneOf(params) })
      return success({ otp_attempt: { max_attempt: 2, resend_timeout: 45 } })
    },
  },
  {
    ...post,
    path: 'v3.2/auth/verify_otp',
    needs: [...phone, 'otp'],
    answer(world, { params }) {
      const { codes, proofs, provenPhones } = signInsIn(world)
      const sent = codes.get(phoneOf(params))
      if (!isFresh(sent) || sent?.code !== params.otp) return refusal('Wrong code', INVALID_CREDENTIALS)
      // A code works once.
      codes.delete(phoneOf(params))
      const driver = ownerOf(world, params)
      // With an owner, the code proves who the driver is. Without one, it proves only the number,
      // which changeNumber in the profile routes asks for before a driver may take it.
      if (driver) proofs.set(driver, { by: 'code', time: Date.now() })
      else provenPhones.set(phoneOf(params), { time: Date.now() })
      return success()
    },
  },
  {
    // The test company lets its testers sign in with a user's id alone.
    method: 'GET',
    for: 'application',
    path: 'v3.2/auth/token',
    needs: ['user_id'],
    answer(world, { params }) {
      const driver = driverNamed(world, params)
      if (world.build.texts.COMPANY_ID !== '2' || !driver)
        return refusal('Nobody is let in by his id', INVALID_CREDENTIALS)
      // The key is stored with the type Token, so it is not found under a Bearer header.
      return success({ key: newToken(world, driver, 'Token') })
    },
  },
  {
    ...post,
    path: 'v3.2/auth/token',
    needs: ['user_id'],
    answer(world, { params }) {
      const driver = driverNamed(world, params)
      // Either kind of proof will do here, unlike in set_password.
      if (!driver || !takeProof(world, driver))
        return refusal('A password or a code must come first', INVALID_CREDENTIALS)
      // A newcomer is not active yet, but needs a token for the further steps of his registration.
      const isNewcomer = !driver.isRegistered && !driver.is_blocked
      // A driver who is neither registered nor active passes, while a blocked one is refused
      // whether registered or not.
      if (!isNewcomer && isBarred(driver)) return refusal('This driver may not sign in', BLOCKED)
      const token = newToken(world, driver, 'Bearer')
      bringCar(world, driver)
      return success({ token_detail: { type: 'Bearer', token } })
    },
  },
  {
    ...post,
    path: 'v3.2/auth/set_password',
    needs: ['user_id', 'password'],
    answer(world, { params }) {
      const driver = driverNamed(world, params)
      // A password proof is not enough. The code's proof is spent here, so a token needs a new
      // proof, such as a login with the new password.
      if (!driver || takeProof(world, driver) !== 'code')
        return refusal('A code must come first', INVALID_CREDENTIALS)
      driver.password = String(params.password)
      return success()
    },
  },
  {
    method: 'POST',
    path: 'v3.2/auth/logout',
    needs: ['user_id'],
    answer(world, { headers }) {
      const signIns = signInsIn(world)
      // Ends this session only; other tokens of the same driver stay.
      signIns.tokens.delete(headers.authorization ?? '')
      return success()
    },
  },
]

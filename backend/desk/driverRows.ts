import { stateOf } from '../drivers.ts'
import { phoneOf } from '../signIn.ts'
import type { World } from '../World.ts'

/** What the desk shows of a driver. */
export type DriverRow = ReturnType<typeof driverRows>[number]

export const driverRows = ({ drivers, signIns, live }: World) =>
  drivers.map(driver => {
    const { first_name, last_name, dial_code, phone_number } = driver.user
    return {
      name: `${first_name} ${last_name}`,
      dial_code,
      phone_number,
      password: driver.password,
      state: stateOf(driver),
      /** The last one that was sent to him, until it is used. */
      code: signIns.codes.get(phoneOf(driver.user))?.code ?? '',
      /** What his phone listens to on the live link, while there is one. */
      topics: live.links.get(String(driver.user.id))?.topics.join(', ') ?? '',
    }
  })

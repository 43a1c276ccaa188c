import { listenersIn, liveIn } from '../core/broker.ts'
import { settingLabels } from '../core/companySettings.ts'
import { type Driver, driversIn, stateOf } from '../core/drivers.ts'
import { phoneOf, signInsIn } from '../core/signIns.ts'
import type { World } from '../core/World.ts'
import { balanceOf } from '../core/wallets.ts'
import { queueOf } from '../features/home/queues.ts'
import { jobsOf, stageOf } from '../jobs/Job.ts'
import { addressOf } from '../town/places.ts'
import { pointAt } from '../town/town.ts'

/** A driver's row at the desk. */
export type DriverRow = ReturnType<typeof driverRows>[number]

/** The last reported position of his phone, as a place's name and in metres on the desk's map. */
function placeOf(world: World, { user }: Driver) {
  const live = liveIn(world)
  const report = live.positions.get(String(user.id))
  if (!report) return undefined
  const place = { latitude: report.lat, longitude: report.long }
  const [east, north] = pointAt(place)
  return { ...place, address: addressOf(place) ?? 'out of town', x: east, y: -north }
}

export function driverRows(world: World) {
  const listeners = listenersIn(world)
  return driversIn(world).map(driver => {
    const signIns = signInsIn(world)
    const { first_name, last_name, dial_code, phone_number } = driver.user
    return {
      id: driver.user.id,
      name: `${first_name} ${last_name}`,
      dial_code,
      phone_number,
      password: driver.password,
      state: stateOf(driver),
      /** The last code that was sent to the driver, until he uses it. */
      code: signIns.codes.get(phoneOf(driver.user))?.code ?? '',
      /** The topics to which his phone listens on the live link. Empty if there is no link. */
      topics: listeners.get(String(driver.user.id))?.join(', ') ?? '',
      /** The services that he is online for. */
      online: driver.work.online.map(service => settingLabels[`service_${service}`] ?? ''),
      hours: driver.work.hours,
      place: placeOf(world, driver),
      queue: queueOf(world, driver)?.title ?? '',
      trips: jobsOf(world, driver).map(job => `${job.id} ${stageOf(job)}`),
      balance: balanceOf(driver),
    }
  })
}

import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf, type Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { type JobName, keyOf } from '#/core/store/jobNames'
import { note, noteAtOnce, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { SentTolls } from '#/core/store/TripSlice'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import type { Toll } from '#/net/clients/jobRows'
import { ParcelTripApi } from '#/net/clients/ParcelTripApi'
import { rentalTripApi } from '#/net/clients/rentalTripApi'
import { tripApi } from '#/net/clients/tripApi'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'

export type TollRow = {
  /** Unix time. */
  created_date?: number | string
  trip_tolls_amount?: Numeric
  tolls_amount?: Numeric
}

type Keep = (tolls: TollRow[]) => void

/** How a service reads and adds tolls. A read that fails tells the driver why; for an addition the caller does. */
type TollCalls = {
  read(id: Id, keep: Keep, onError?: () => void): void
  add(id: Id, toll: Toll, ...answers: [() => void, (message: string, errorCode?: number) => void]): void
}

const keepTolls = (keep: Keep) => (reply: { tolls?: unknown[] } | undefined) =>
  keep((reply?.tolls ?? []) as TollRow[])

const taxiTolls: TollCalls = {
  read: (id, keep, onError) => tripApi.getTolls({ trip_request_id: id }, keepTolls(keep), onError),
  add: (id, { driver_id, amount, latitude, longitude }, ...answers) =>
    tripApi.addToll(
      {
        trip_request_id: id,
        driver_id,
        trip_tolls_amount: amount,
        tolls_latitude: latitude,
        tolls_longitude: longitude,
      },
      ...answers,
    ),
}

const tolls: ByService<TollCalls> = {
  [TRIP_TYPE_NORMAL]: taxiTolls,
  [TRIP_TYPE_RENTAL]: {
    read: (id, keep, onError) =>
      rentalTripApi.getTolls(
        { trip_id: id },
        reply =>
          keep(
            (reply?.added_tolls ?? []).map(({ date_time, amount }) => ({
              created_date: date_time,
              tolls_amount: amount,
            })),
          ),
        onError,
      ),
    add: (id, toll, ...answers) => rentalTripApi.addToll({ trip_id: id, ...toll }, ...answers),
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    read: (id, keep, onError) => ParcelTripApi.getTolls({ parcel_id: id }, keepTolls(keep), onError),
    add: (id, toll, ...answers) => ParcelTripApi.addToll({ parcel_id: id, ...toll }, ...answers),
  },
  [TRIP_TYPE_CARGO]: {
    read: (id, keep, onError) => CargoTripApi.getTolls({ cargo_id: id }, keepTolls(keep), onError),
    add: (id, toll, ...answers) => CargoTripApi.addToll({ cargo_id: id, ...toll }, ...answers),
  },
  // The screens of a food order have no tolls.
  [TRIP_TYPE_FOOD_DELIVERY]: taxiTolls,
}

/** The calls for a service's tolls. Without a service they are those of the taxi. */
export const tollCallsOf = (type: number | undefined): TollCalls => rowOf(tolls, type) ?? taxiTolls

export const amountOf = ({ trip_tolls_amount, tolls_amount }: TollRow): Numeric =>
  trip_tolls_amount ?? tolls_amount ?? 0

/** The sum of the tolls that the server has booked for a running job, as far as this phone knows. */
export const sumOfTolls = (job: JobName): number =>
  Object.entries(notesOf(job).sentTolls ?? {}).reduce(
    (sum, [amount, sent]) => sum + Number(amount) * (sent?.booked ?? 0),
    0,
  )

/** The tolls in doubt, as they were sent. If one is sent again unchanged while its call is open, it is the same call. */
const inDoubt = new Map<string, Toll>()

/**
 * Reports a toll of the job in hand, and makes sure that it is booked once. A toll has no id, so the phone counts how
 * many tolls of each amount the server has booked. If a reply is lost and the server's list has one more, that is the
 * toll that was sent.
 */
export function addToll(job: { type: Service; id: Id; driverId: Id }, amount: string): void {
  const region = store.getState().session.current_location?.region
  if (!(Number(amount) > 0)) return
  if (!region) {
    showErrorToast(Strings.msgNoLocationFound)
    return
  }
  const calls = tollCallsOf(job.type)
  const key = Number(amount).toFixed(2)
  const name = [keyOf(job), key].join()
  const { latitude, longitude } = region
  const toll = inDoubt.get(name) ?? { driver_id: job.driverId, amount, latitude, longitude }
  const { booked = 0, isInDoubt = false } = notesOf(job).sentTolls?.[key] ?? {}

  function keepSent(sent: SentTolls, keep = note): void {
    if (!sent.isInDoubt) inDoubt.delete(name)
    keep(job, { sentTolls: { ...notesOf(job).sentTolls, [key]: sent } })
  }

  function onBooked(): void {
    keepSent({ booked: booked + 1 })
    showToast(Strings.tollAdded)
  }

  /** Looks whether a toll in doubt was booked. If the list cannot be read, the doubt stays. */
  function settle(onFound: () => void, onMissing: () => void): void {
    calls.read(job.id, tolls => {
      const listed = tolls.filter(row => Number(amountOf(row)).toFixed(2) === key)
      if (listed.length > booked) onFound()
      else onMissing()
    })
  }

  function send(): void {
    keepSent({ booked, isInDoubt: true }, noteAtOnce)
    inDoubt.set(name, toll)
    calls.add(job.id, toll, onBooked, (message, errorCode) => {
      // A request that has run out of time may still reach the server, so the next try looks at the list first, too.
      if (errorCode === undefined) return settle(onBooked, () => showErrorToast(message))
      keepSent({ booked })
      showErrorToast(message)
    })
  }

  /** The toll in doubt was booked. Has the driver now entered it again, or paid a second one? Only he knows. */
  function askForAnother(): void {
    keepSent({ booked: booked + 1 })
    confirm({
      title: Strings.AddTollTitle,
      message: Strings.formatString(Strings.toll_added_before, formatAmount(amount)),
      onYes: () => addToll(job, amount),
    })
  }

  if (isInDoubt) settle(askForAnother, send)
  else send()
}

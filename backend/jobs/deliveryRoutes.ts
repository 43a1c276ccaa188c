/*
 * Builds the calls with which a driver carries out a parcel or cargo job, the desk's form that
 * requests one, and the desk's table of handover proofs. Both services share the code: the
 * `DeliveryService` and `Own` objects supply what differs between them. The job itself holds the
 * state between calls. A status change stores the pickup proof in `details.proofs`, and the end
 * call adds the dropoff proof and `details.fare` before it completes the job. The fare and history
 * calls only read what was stored there, so they depend on the end call having run.
 */
import type { DeskAction } from '../core/DeskAction.ts'
import type { Panel } from '../core/Feature.ts'
import { type ApiRequest, refusal, success } from '../core/http.ts'
import { pictureCell } from '../core/objectStore.ts'
import type { Route } from '../core/Route.ts'
import { acknowledge, addingToll, ending, forJobOf, type JobAnswer, rate, takeStep } from './answers.ts'
import type { Delivery, DeliveryDetails, DeliveryService, Proof, Wishes } from './deliveries.ts'
import { bookDelivery, fareOf, fareRecord, historyRow, PRICED_BY, vehicleTypeOf } from './deliveries.ts'
import { isOf, isOver, jobsIn, paymentOf, payments } from './Job.ts'
import { requestAction } from './jobActions.ts'
import { complete, minutesOf, tollsOf } from './ledger.ts'
import { type Choice, listing, openJobs, pastJobs, scheduledJobs } from './lists.ts'
import { offer } from './offers.ts'
import { keepingPath, pathPicture } from './pathPictures.ts'

type Params = ApiRequest['params']
type Answer = JobAnswer<DeliveryDetails>

/**
 * Shared by the pickup in `step` and the dropoff in `end`, so both refuse in the same words.
 */
const NO_PROOF = refusal('This handover needs a photo or a signature')

/** Reads the proof of a handover. `image_url` has one address, or those of the photo and the signature. */
function proofIn({ image_url, notes }: Params): Proof | undefined {
  // "a.jpg,b.png" gives the photo a.jpg and the signature b.png. Whatever stands first decides
  // whether there is a proof at all, so a call without `image_url` yields undefined.
  const [image, signature = ''] = String(image_url ?? '').split(',')
  return image ? { image, signature, notes: String(notes ?? '') } : undefined
}

/**
 * A call that names no vehicle type gets all open jobs. The parameter may arrive as text, hence
 * the conversion before the strict comparison.
 */
const openToVehicle: Choice = (jobs, params) =>
  openJobs(jobs, params).filter(
    job => !params.vehicle_type_id || Number(params.vehicle_type_id) === vehicleTypeOf(job)?.id,
  )

/** The parts in which the routes of parcel and cargo differ. */
type Own = {
  /** The reason why the job cannot get this status, although its stages would allow it. */
  objection?(job: Delivery, wanted: number): string | undefined
  /** The status in which the job ends, if that is not "completed". */
  endStatus?(params: Params): number | undefined
  /** The field of the fare for the extra charge. */
  extraField: string
}

/** The calls with which a driver handles a delivery, from the request to the history. */
export function deliveryRoutes(service: DeliveryService, own: Own): Route[] {
  const { word, statusParam } = service
  const id = `${word}_id`
  // For a parcel, the path 'end' becomes v3.2/parcel/end. The answer is wrapped by `forJobOf`, so
  // these answers receive a job rather than looking it up.
  const route = (method: Route['method'], path: string, needs: string[], answer: Answer) =>
    ({ method, path: `v3.2/${word}/${path}`, needs, answer: forJobOf(service, answer) }) satisfies Route

  const step: Answer = (job, params, ...call) => {
    const wanted = Number(params[statusParam])
    // The pickup is the change into a status whose stage is 'in progress'. Repeating the present
    // status is no handover, so a call sent twice needs no second proof. For a job that is over,
    // the decision is left to `takeStep`.
    const isHandover = wanted !== job.status && service.stages[wanted] === 'in progress' && !isOver(job)
    const proof = proofIn(params)
    if (isHandover && !proof) return NO_PROOF
    const objection = isHandover && own.objection?.(job, wanted)
    if (objection) return refusal(objection)
    const reply = takeStep(job, params, ...call)
    // `takeStep` can leave the status as it was, so the proof is kept only if the job really
    // reached the wanted one. If a proof of the pickup exists already, it stays.
    if (isHandover && job.status === wanted) job.details.proofs.pickup ??= proof
    return reply
  }

  const end = ending<DeliveryDetails>((job, params, world) => {
    const { details } = job
    const price = details.price === 'meter' ? Number(params[`${word}_fare`]) : undefined
    // Without a meter the price is undefined, which is not NaN, so only a missing or unreadable
    // meter amount is refused here. This and the next refusal come before the job is changed, so a
    // refused call leaves no trace and can be repeated.
    if (Number.isNaN(price)) return refusal('What does the meter say?')
    const proof = proofIn(params)
    if (!proof) return NO_PROOF
    details.proofs.dropoff = proof
    // A distance that is missing or not a number counts as 0 instead of spoiling the fare with
    // NaN.
    const driven = { distance: Number(params.distance) || 0, minutes: minutesOf(job) }
    const isCash = paymentOf(job).payment_mode === payments.cash.payment_mode
    // The estimate was worked out from the plan, so an agreed price has to use the plan again, or
    // the customer would owe something else than he was told. Tolls are still added on top.
    const isAgreed = details.price === 'fixed price' || (service.collectsFirst && isCash)
    const way = isAgreed ? details.plan : driven
    details.fare = fareOf(world, service, job, { ...way, price, tolls: tollsOf(job) })
    // The ledger gets the distance really driven, even if the fare used the planned one: with a
    // plan of 5 and a drive of 7, a fixed price is charged for 5 and 7 is recorded.
    complete(world, job, { amount: details.fare.total, distance: driven.distance }, own.endStatus?.(params))
    return success(service.naming(job))
  })

  // Answers both the call that lists the tolls and the one that adds a toll, so the driver gets
  // the whole list back each time.
  const listTolls: Answer = ({ tolls }) =>
    success({ tolls: tolls.map(({ time, amount }) => ({ created_date: time, tolls_amount: amount })) })

  // Unlike `route`, this does not use `forJobOf`, since a list is not about one job.
  const list = (path: string, choose: Choice, key: string, rowOf: (job: Delivery) => object): Route => ({
    method: 'GET',
    path: `v3.2/${word}/${path}`,
    needs: ['start', 'limit'],
    answer: listing(service, choose, key, rowOf),
  })

  const endFields = [id, 'driver_id', 'distance', 'dropoff_latitude', 'dropoff_longitude']
  // In the scheduled list, `needs` comes after the spread so that it replaces the general one and
  // also asks for the driver.
  return [
    route('GET', `:${id}`, [], job => success({ [word]: service.recordOf(job) })),
    { ...route('PUT', `:${id}`, [statusParam, 'driver_id'], step), isAboutRider: true },
    route('POST', 'driver_acknowledge', ['driver_id', id], acknowledge),
    route('POST', 'end', endFields, end),
    route('POST', 'trip_image', [id, `${word}_path`], keepingPath(`${word}_path`)),
    route('GET', `trip_image/:${id}`, [], pathPicture),
    route(
      'POST',
      'tolls',
      [id, 'driver_id', 'amount', 'latitude', 'longitude'],
      addingToll('amount', listTolls),
    ),
    route('GET', 'tolls', [id], listTolls),
    route('GET', 'fare', [id], ({ details: { fare, extra } }) =>
      fare
        ? success({ fare: { ...fareRecord(word, fare), [own.extraField]: extra } })
        : refusal('This delivery is not over'),
    ),
    route('POST', 'rating', [id, 'from_user_id', 'to_user_id', 'rate'], rate),
    list('upcoming', openToVehicle, `${word}s`, service.recordOf),
    {
      ...list('scheduled', scheduledJobs, `${word}s`, service.recordOf),
      needs: ['driver_id', 'start', 'limit'],
      takesNoMore: true,
    },
    list('history', pastJobs, 'history', job => historyRow(word, job)),
  ]
}

/**
 * `wishesOf` has to supply the load. Whatever else it leaves out gets the defaults in
 * `bookDelivery`.
 */
type Form = Pick<DeskAction, 'label' | 'labels' | 'choices'> & {
  fields: Record<string, string | number>
  wishesOf(fields: Record<string, string>): Pick<Wishes, 'load'> & Partial<Wishes>
}

/** The desk's form with which a sender asks for a driver. */
export const deliveryRequestAction = (service: DeliveryService, form: Form): DeskAction =>
  requestAction({
    service: service.type,
    name: `${service.word}-request`,
    label: form.label,
    fields: { price: 'distance and time', ...form.fields },
    labels: form.labels,
    choices: { price: Object.keys(PRICED_BY), ...form.choices },
    async run(world, driver, booking, fields) {
      // The service's own wishes are spread last, so they win over the price chosen in the form.
      const wishes = { price: fields.price as Wishes['price'], ...form.wishesOf(fields) }
      // A delivery is planned from pickup to dropoff only, so a stop chosen in the common form is
      // dropped.
      const job = bookDelivery(world, service, driver, { ...booking, stops: [] }, wishes)
      await offer(world, job)
      return service.recordOf(job)
    },
  })

export const proofPanel = (service: DeliveryService, title: string): Panel => ({
  title,
  columns: ['Number', 'Handover', 'Picture', 'Signature', 'Note', 'Status of the job'],
  // One row for each handover, those of the newest job first. A job without proofs has no row.
  rows: world =>
    jobsIn(world)
      .filter(job => isOf(service, job))
      .toReversed()
      .flatMap(({ id, status, details }) =>
        Object.entries(details.proofs).map(([phase, { image, signature, notes }]) => [
          id,
          phase,
          pictureCell('picture', image),
          pictureCell('signature', signature),
          notes,
          status,
        ]),
      ),
})

import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Service } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { encode } from '#/net/directions/PolylineUtils'
import { awaited, data, messageAndCode, operation, params, path, toasted } from '#/net/request/operation'
import { goOn, jobLooks } from './jobLooks'
import {
  acknowledgement,
  amountToCollect,
  type HistoryPage,
  type JobEnd,
  type JobStep,
  jobDetails,
  jobEnding,
  jobStep,
  type Page,
  type Paged,
  type Rating,
  roadPicture,
  roadUpload,
  type Toll,
  tollList,
  tollReport,
} from './jobRows'

// The operations that are the same for several services, except for their addresses and the word with which their
// fields begin.

/** Such as `Named<'cargo', 'id', Id>`, which is `{ cargo_id: Id }`. */
type Named<Word extends string, Name extends string, Value> = { [Field in `${Word}_${Name}`]: Value }

type ServicePaths<Word extends string, Operation extends string> = {
  type: Service
  word: Word
  baseUrl: string
  endPoints: Readonly<Record<Operation, string>>
}

type RawJob = Record<string, Numeric | undefined>

/** A job's status is in a field such as `cargo_status`, but a rental's own record calls it `status`. */
export const looksOf = <Word extends string>({ type, word, baseUrl, endPoints }: ServicePaths<Word, 'job'>) =>
  jobLooks({ type, baseUrl, endPoint: endPoints.job }, (reply: Record<string, RawJob> | undefined) => {
    const job = reply?.[word]
    return { status: job?.[`${word}_status`] ?? job?.status, driver: job?.driver_id }
  })

type JobEndPoint = 'job' | 'acknowledge' | 'tolls' | 'fare' | 'rating' | 'road'

/** What a step may send beside the status. */
type StepDetails = Pick<JobEnd, 'image_url' | 'notes'> & {
  is_schedule?: Numeric | boolean
  /** Set if the job was open to several drivers. */
  broadcast_accept?: 'Y'
  vehicle_id?: Id
  operator_id?: Id
}

/** The operations of rentals, parcels and cargo. */
export function jobOperations<Word extends string, Tolls, Fare>(service: ServicePaths<Word, JobEndPoint>) {
  const { word, baseUrl, endPoints } = service
  const looks = looksOf(service)
  type JobId = Named<Word, 'id', Id>
  const read = { baseUrl, ...awaited, method: 'get', send: params<JobId> } as const
  const report = { baseUrl, answer: data<unknown> }
  return {
    updateTripStatus: operation({
      baseUrl,
      ...jobStep,
      endPoint: endPoints.job,
      send: params<JobStep & StepDetails & Named<Word, 'status', number>>,
      lookWhenLate: looks.step(`${word}_status`),
    }),

    sendACK: operation({
      baseUrl,
      ...acknowledgement,
      endPoint: endPoints.acknowledge,
      send: params<JobId & { driver_id: Id }>,
    }),

    addToll: operation({ baseUrl, ...tollReport, endPoint: endPoints.tolls, send: params<JobId & Toll> }),
    getTolls: operation({
      baseUrl,
      ...tollList,
      method: 'get',
      endPoint: endPoints.tolls,
      send: params<JobId>,
      answer: data<Tolls>,
    }),
    getTripFare: operation({
      ...read,
      ...amountToCollect,
      endPoint: endPoints.fare,
      answer: data<Fare | undefined>,
    }),
    addRating: operation({
      ...report,
      ...awaited,
      endPoint: endPoints.rating,
      send: params<JobId & Rating>,
      lookWhenLate: goOn,
    }),

    addTripPath: operation({
      ...report,
      ...roadUpload,
      endPoint: endPoints.road,
      send: (id: Id, points: readonly Coordinates[] | undefined) => ({
        [`${word}_id`]: id,
        [`${word}_path`]: encode(points),
      }),
    }),
  }
}

/** The operations of parcels and cargo: the ones above and more. */
export function deliveryOperations<Word extends string, Job, Fare, PastJob>(
  service: ServicePaths<Word, JobEndPoint | 'end' | 'open' | 'own' | 'past'>,
) {
  const { word, baseUrl, endPoints, type } = service
  type Jobs = Paged & { [Field in `${Word}s`]?: Job[] }
  const list = { baseUrl, ...toasted, method: 'get', answer: data<Jobs> } as const
  return {
    ...jobOperations<Word, { tolls: unknown[] }, { fare?: Fare }>(service),

    /** The jobs that every driver with this vehicle type can accept. */
    getOpenJobs: operation({
      ...list,
      endPoint: endPoints.open,
      send: params<Page & { driver_id: Id; vehicle_type_id?: Id }>,
    }),

    /** The jobs that this driver has accepted. */
    getOwnJobs: operation({ ...list, endPoint: endPoints.own, send: params<Page & { driver_id: Id }> }),

    getPastJobs: operation({
      baseUrl,
      method: 'get',
      endPoint: endPoints.past,
      send: params<HistoryPage>,
      answer: data<Paged & { history?: PastJob[] }>,
      failure: messageAndCode,
    }),

    getTripDetails: operation({
      baseUrl,
      ...jobDetails(type),
      endPoint: endPoints.job,
      answer: data<{ [Field in Word]: Job }>,
    }),

    /** Fails with code 4001 or 2002 if the job was cancelled meanwhile. */
    completeTrip: operation({
      baseUrl,
      ...awaited,
      ...jobEnding,
      endPoint: endPoints.end,
      send: params<
        JobEnd &
          Named<Word, 'id', Id> &
          Partial<Named<Word, 'fare', Numeric>> & {
            /** 1 returned, 2 replaced. */
            completion_type?: 1 | 2
          }
      >,
      lookWhenLate: looksOf(service).end(`${word}_id`),
    }),

    getTripImage: roadPicture({ baseUrl, endPoint: endPoints.road, send: path }),
  }
}

import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { REFUSED_STANDINGS } from '#/config/codes/services'
import type { Numeric } from '#/config/codes/TripPricing'
import { Slack } from '#/net/reports/Slack'
import {
  AROUND,
  byPhone,
  data,
  everything,
  operation,
  params,
  path,
  type Row,
  silent,
} from '#/net/request/operation'

// What the clients of all services share: parts of their operations' rows, and types of what they send.

/** A step of the job whose id is `_path`: which driver takes it, and why. */
export type JobStep = {
  _path: Id
  driver_id?: Id
  /** The customer. */
  user_id?: Id
  /** "Y" when the time to answer ran out, "K" when the request closed unanswered, "N" when the driver refused. */
  auto_reject?: 'Y' | 'K' | 'N'
  reason_for_cancel?: Id
  other_cancel?: string
}

export type Dropoff = {
  dropoff_location: string
  dropoff_latitude: number | string
  dropoff_longitude: number | string
}

/** What is sent to every service at the end of a job. */
export type JobEnd = Dropoff & {
  driver_id: Id
  /** With two decimals. */
  distance: string
  currency?: string
  /** Addresses of the pictures that prove the handover, joined by commas. */
  image_url?: string
  notes?: string
}

export type Toll = Coordinates & { driver_id: Id; amount: number | string }

export type TaxLine = { title: string; tax_amount: Numeric }

/** A call for help by a driver in danger. The position is sent as text. */
export type SosCall = {
  user_id: Id
  trip_id: Id
  user_type: string
  trip_type: string | number
  /** The address, and where to follow the trip. */
  comment: string
  latitude: string
  longitude: string
  address: string
}

export type Rating = { from_user_id: Id; to_user_id: Id; rate: number; review: string }

export type Page = { start: number; limit: number }

/** Asks for a page of the driver's past jobs. The dates are Unix seconds. */
export type HistoryPage = Page & { start_date: number; end_date: number; user_id: Id; user_type: string }

/** `is_last` tells whether this is the last page of a list. */
export type Paged = { is_last?: 'Y' | 'N' }

/**
 * Milliseconds for which the driver waits for the answer to a step or to the end of a job. The customer stands beside him,
 * so he must be able to press again. It is not shorter, because a slow server would then get each step twice.
 */
const LONGEST_STEP = 20_000

/** A part of the rows for amounts that the driver collects at the end of a job: his customer stands there to pay. */
export const amountToCollect = { lookWhenLate: 'again', patience: LONGEST_STEP } as const

/** The spinner shows only for steps that the driver takes himself, not for those of the phone. */
export const jobStep = {
  method: 'put',
  patience: LONGEST_STEP,
  answer: data<unknown>,
  failure: everything,
  toast: 'message',
  isByPhone: ({ auto_reject }: Pick<JobStep, '_path' | 'auto_reject'>) =>
    auto_reject === 'Y' || auto_reject === 'K',
  spinner: ['only if asked', ...AROUND],
} as const

/**
 * What a caller that reads a job gets of a failure. During maintenance the server refuses everything, so its error code
 * says nothing of the job and is left out.
 */
export const wordOnJob = (
  message: string,
  errorCode?: number,
  isUnderMaintenance?: boolean,
): [message: string, errorCode?: number] => [message, isUnderMaintenance ? undefined : errorCode]

/**
 * Reads the tolls of a job. The caller tells the driver of a failure. The phone also asks by itself, and then no spinner
 * shows.
 */
export const tollList = { failure: wordOnJob, spinner: ['only if asked', ...AROUND] } as const

/**
 * Adds a toll. It may be booked though no answer comes, so the phone looks after it until that is known, however long the
 * driver waits.
 */
export const tollReport = { ...byPhone, answer: data<unknown>, failure: wordOnJob } as const

/** Ends a job. The caller gets the same of a failure, but no message, because that is shown here. */
export const jobEnding = {
  patience: LONGEST_STEP,
  answer: data<unknown>,
  failure: (...failure: Parameters<typeof wordOnJob>): [errorCode?: number] => [wordOnJob(...failure)[1]],
} as const

/**
 * The driver's answer to the reminder of a booking. It is repeated until the server has it, so a failure is not shown.
 */
export const scheduleStep = {
  method: 'put',
  send: params<{ _path: Id; driver_id: Id }>,
  answer: data<unknown>,
  failure: wordOnJob,
} as const

/** Reads a job. Each failure is reported to the operators, because it may keep a driver from his work. */
export const jobDetails = (tripType: number) =>
  ({
    method: 'get',
    send: path,
    failure: wordOnJob,
    report([jobId]: [id: Id], message: string, errorCode?: number) {
      // These codes only say that the job is not the driver's, which is a proper answer.
      if (errorCode === undefined || !REFUSED_STANDINGS[errorCode])
        Slack.postTripDetailsError(message, errorCode, jobId, tripType)
    },
  }) as const

/**
 * Sends the road that the driver has driven. The server only draws a picture of it. The phone repeats the call until it
 * succeeds.
 */
export const roadUpload = { ...byPhone, isAside: true, answer: data<unknown>, failure: wordOnJob } as const

/** Tells the server that a request is on the driver's screen. */
export const acknowledgement = { ...silent, ...byPhone, answer: data<unknown> } as const

/** Asks for the picture of the road that was driven. Calls `onImage` only if there is one. */
export function roadPicture(
  row: Pick<Row<[jobId: Id], unknown, unknown, []>, 'endPoint' | 'baseUrl' | 'send'>,
) {
  const ask = operation({
    ...row,
    ...silent,
    method: 'get',
    answer: data<{ image_url?: string } | undefined>,
  })
  return (jobId: Id, onImage: (address: string) => void, onError?: () => void) =>
    ask(
      jobId,
      picture => {
        if (picture?.image_url) onImage(picture.image_url)
      },
      onError,
    )
}

import { AppState } from 'react-native'
import { RunSettings } from '#/base/BuildSettings'
import { gzip } from '#/platform/gzip'
import { outlivesPage, postReport } from '#/platform/http'
import { isSidelined } from '#/platform/pageLock'
import { serverTime, steadyTime } from '#/platform/phoneClock'
import { isSecret, MASK, toMaskedJson } from './secrets'

/** Verbose, debug, info, warning, error. */
export type LogPriority = 2 | 3 | 4 | 5 | 6

const ERROR = 6

/**
 * Milliseconds for which records are collected. Each position brings some, so a list of a minute costs the driver much
 * less than many short ones: what repeats in it nearly disappears when it is compressed.
 */
const USUAL_WAIT = 60_000
/** The same for records that the page may not live long enough to send. */
const SHORT_WAIT = 3000
const MOST_KEPT = 500

let attributes: Readonly<Record<string, string>> = {}
/** Each record as the JSON text that it had when it was written. */
let waiting: string[] = []
let timer: ReturnType<typeof setTimeout> | undefined
/** The `steadyTime` at which the timer ends. */
let sendsAt = 0

function asJson(record: Record<string, unknown>): string {
  try {
    return toMaskedJson(record) ?? ''
  } catch {
    return JSON.stringify({ ...record, data: 'This data has no JSON form' })
  }
}

function sendWithin(wait: number): void {
  const time = steadyTime() + wait
  if (timer !== undefined && sendsAt <= time) return
  clearTimeout(timer)
  sendsAt = time
  timer = setTimeout(send, wait)
}

/** Whether the driver has left the page. It may be ended at any moment then. */
const isAway = () => AppState.currentState === 'background'

async function send(): Promise<void> {
  clearTimeout(timer)
  timer = undefined
  const records = waiting
  const { length } = records
  if (length === 0) return
  const list = new Blob([`[${records.join(',')}]`], { type: 'application/json' })
  // A page that closes has no time to compress the list.
  const zipped = isAway() && outlivesPage(list) ? undefined : await gzip(list)
  // While it was compressed, the driver has left the page, and the same records were sent as they are.
  if (waiting !== records) return
  waiting = records.slice(length)
  try {
    await postReport(RunSettings.REMOTE_LOG_URL ?? '', zipped ?? list, !!zipped)
  } catch {
    // Without a connection they are sent with the next batch.
    waiting = [...records.slice(0, length), ...waiting].slice(-MOST_KEPT)
  }
}

/** Carries log records to the remote log service, several at a time. */
export const RemoteLogModule = {
  remoteLog(tag: string, data: Record<string, unknown>, priority: LogPriority): void {
    if (!RunSettings.REMOTE_LOG_URL || isSidelined()) return
    waiting.push(asJson({ time: serverTime(), priority, tag, attributes, data }))
    if (waiting.length > MOST_KEPT) waiting = waiting.slice(-MOST_KEPT)
    const isUrgent = priority === ERROR || isAway() || waiting.length > MOST_KEPT / 2
    sendWithin(isUrgent ? SHORT_WAIT : USUAL_WAIT)
  },

  /** From now on, what waits is sent as soon as the driver leaves the page, because the page may never run again. */
  setRemoteLogger(): void {
    AppState.addEventListener('change', state => {
      if (state === 'background') send()
    })
  },

  setDefaultAttribute(key: string, value: string): void {
    attributes = { ...attributes, [key]: isSecret(key) ? MASK : value }
  },
}

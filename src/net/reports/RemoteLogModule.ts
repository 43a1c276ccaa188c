import { AppState } from 'react-native'
import { RunSettings } from '#/base/BuildSettings'
import { postReport } from '#/platform/http'
import { isSidelined } from '#/platform/pageLock'
import { serverTime } from '#/platform/phoneClock'
import { isSecret, MASK, toMaskedJson } from './secrets'

/** Verbose, debug, info, warning, error. */
export type LogPriority = 2 | 3 | 4 | 5 | 6

const BATCH_DELAY = 3000
const MOST_KEPT = 500

let attributes: Readonly<Record<string, string>> = {}
/** Each record as the JSON text that it had when it was written. */
let waiting: string[] = []
let timer: ReturnType<typeof setTimeout> | undefined

function asJson(record: Record<string, unknown>): string {
  try {
    return toMaskedJson(record) ?? ''
  } catch {
    return JSON.stringify({ ...record, data: 'This data has no JSON form' })
  }
}

async function send(): Promise<void> {
  clearTimeout(timer)
  timer = undefined
  if (waiting.length === 0) return
  const records = waiting
  waiting = []
  const body = new Blob([`[${records.join(',')}]`], { type: 'application/json' })
  try {
    await postReport(RunSettings.REMOTE_LOG_URL ?? '', body)
  } catch {
    // Without a connection they are sent with the next batch.
    waiting = [...records, ...waiting].slice(-MOST_KEPT)
  }
}

/** Carries log records to the remote log service, several at a time. */
export const RemoteLogModule = {
  remoteLog(tag: string, data: Record<string, unknown>, priority: LogPriority): void {
    if (!RunSettings.REMOTE_LOG_URL || isSidelined()) return
    waiting.push(asJson({ time: serverTime(), priority, tag, attributes, data }))
    if (waiting.length > MOST_KEPT) waiting.shift()
    timer ??= setTimeout(send, BATCH_DELAY)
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

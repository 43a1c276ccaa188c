import type { Page } from 'playwright'
import { liveEventIn } from '../overhear'

/** How the phone asks the broker for its driver's inbox, and what it answers once the phone listens to that. */
const SUBSCRIBE = 0x82
const SUBSCRIBED = 0x90

/** Seconds by which a period may differ: both its ends count as whole ones, and a busy machine tells of them late. */
const TOLERANCE = 2

/**
 * Listens to a driver's live link from outside. He is online as long as requests can reach him, so the link tells for how
 * many seconds he was.
 */
export function followLink(page: Page, driver: string) {
  const heard: { eventName: string; body: string }[] = []
  /** Seconds without a network, of which the phone cannot know when its link has ended. */
  let gaps = 0
  const periods: number[] = []
  let end = () => {}

  page.on('websocket', link => {
    let begin: number | undefined
    let isHis = false
    function close(): void {
      if (begin) periods.push((Date.now() - begin) / 1000)
      begin = undefined
    }
    link.on('close', close)
    link.on('framesent', ({ payload }) => {
      const [, inbox] = String(payload).match(/users\/[^/]+\/(\d+)/) ?? []
      if (Buffer.from(payload)[0] === SUBSCRIBE && inbox) isHis = inbox === driver
    })
    link.on('framereceived', ({ payload }) => {
      if (Buffer.from(payload)[0] === SUBSCRIBED && isHis && !begin) {
        begin = Date.now()
        end = close
      }
      const event = liveEventIn(payload)
      if (event) heard.push(event)
    })
  })

  return {
    /** The last message of this name that told of the job. */
    bodyAbout: (id: number, event: string) =>
      heard.findLast(({ eventName, body }) => eventName === event && body.includes(String(id)))?.body ?? '{}',
    /** The page is about to end, and tells of no link any more. */
    leave: () => end(),
    noteGap(seconds: number): void {
      gaps += seconds
    },
    /** How long he was online. He has gone offline, but that his link has closed may be told a moment later. */
    seconds() {
      end()
      const sum = periods.reduce((total, each) => total + each, 0)
      return { least: sum - gaps - TOLERANCE * periods.length, most: sum + TOLERANCE * periods.length }
    },
  }
}

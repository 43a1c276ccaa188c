import type { Page } from 'playwright'
import { liveEventIn } from '../overhear'

/** The first bytes of the message with which the phone subscribes to its driver's inbox, and of the broker's answer. */
const SUBSCRIBE = 0x82
const SUBSCRIBED = 0x90

/** Seconds by which a period may differ: the phone counts whole seconds, and a busy machine hears of both ends late. */
const TOLERANCE = 2

/**
 * Listens to a driver's live link. He is online as long as requests can reach him, so the link shows for how many
 * seconds he was online.
 */
export function followLink(page: Page, driver: string) {
  const heard: { eventName: string; body: string }[] = []
  /** Seconds without a network. The phone cannot know when its link has ended in them. */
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
    /** The body of the last message with this name that named the job. */
    bodyAbout: (id: number, event: string) =>
      heard.findLast(({ eventName, body }) => eventName === event && body.includes(String(id)))?.body ?? '{}',
    /** Call this before the page ends, since its links then close without a word. */
    leave: () => end(),
    noteGap(seconds: number): void {
      gaps += seconds
    },
    /**
     * How long the driver was online. He has gone offline by now, but the news that his link has closed may come later.
     */
    seconds() {
      end()
      const sum = periods.reduce((total, each) => total + each, 0)
      return { least: sum - gaps - TOLERANCE * periods.length, most: sum + TOLERANCE * periods.length }
    },
  }
}

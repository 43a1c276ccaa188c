import { cutText } from '#/base/cutText'
import { type Id, isId, isSameId } from '#/base/ids'
import { CHAT_ADD_MESSAGE } from '#/core/store/ActionTypes'
import type { ChatEntry } from '#/core/store/ChatEntry'
import { note, notesOf } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import { findKnownJob } from '#/live/inHand/heldJobs'
import { serverTime, steadyTime } from '#/platform/phoneClock'

/** Adds a line that was just sent or received to the chat of a trip. It is kept with that job, because any page may end. */
export function keepChatMessage(tripId: Id, sender: string, text: string): void {
  const _id = Math.random().toString(36).slice(2)
  const line: ChatEntry = { _id, text, createdAt: new Date(serverTime()), user: { _id: sender }, tripId }
  store.dispatch({ type: CHAT_ADD_MESSAGE, payload: line })
  const job = findKnownJob(tripId)
  if (job) note(job, { chat: [...(notesOf(job).chat ?? []), line] })
}

export type RidersLine = { tripId: Id; sender: string; text: string }

/** The ways in which a rider's line can reach the phone: by the live link, in a push message, and with a tapped notice. */
type Road = 'link' | 'push' | 'tap'

const isSameLine = (one: RidersLine, other: RidersLine) =>
  isSameId(one.tripId, other.tripId) && one.sender === other.sender && one.text === other.text

/**
 * If the same text comes in two ways within so many milliseconds, it is one line. If it comes twice in the same way, the
 * rider has written it twice.
 */
const APART = 60_000
const heard: { line: RidersLine; roads: Set<Road>; at: number }[] = []

/** Whether the chat has had this line for so many milliseconds at most. */
const isKept = (line: RidersLine, time = Number.POSITIVE_INFINITY): boolean =>
  store
    .getState()
    .chats.chats.some(
      ({ tripId, user, text, createdAt }) =>
        isSameLine({ tripId, sender: user._id, text }, line) && serverTime() - createdAt.getTime() < time,
    )

/**
 * Adds a rider's line to his chat. Returns false if it has already come in another way. `age` is for how many milliseconds
 * the line may have been on its way.
 */
export function receiveLine(line: RidersLine, road: Road, age = 0): boolean {
  const at = steadyTime()
  const known = heard.find(
    other => at - other.at < APART + age && isSameLine(other.line, line) && !other.roads.has(road),
  )
  known?.roads.add(road)
  if (known) return false
  const isFirst = !heard.some(other => isSameLine(other.line, line))
  heard.push({ line, roads: new Set([road]), at })
  // The page before this one has received it.
  if (isFirst && isKept(line, APART + age)) return false
  keepChatMessage(line.tripId, line.sender, line.text)
  return true
}

/**
 * Reads the rider's line from the data of a push message or a notice. Returns nothing if it names no trip or no rider,
 * or if the driver has written it himself.
 */
export function readLine({
  data = '',
  message = '',
  text = '',
}: Record<string, string>): RidersLine | undefined {
  try {
    const { trip_id, driver_id: sender, message: words } = JSON.parse(data)
    const areIds = [trip_id, sender].every(id => id && isId(id))
    if (!areIds || isSameId(sender, store.getState().session.user?.id)) return undefined
    return { tripId: trip_id, sender: String(sender), text: cutText(String(words || message || text)) }
  } catch {
    return undefined
  }
}

/** Adds the line of a tapped notice to the chat, unless it is there. The page that received it may have been closed. */
export function keepTappedLine(line: RidersLine): void {
  if (!isKept(line)) receiveLine(line, 'tap')
}

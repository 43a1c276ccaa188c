import { type Id, isId, isSameId } from '#/base/ids'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { CHAT_ADD_MESSAGE } from '#/core/store/ActionTypes'
import type { ChatEntry } from '#/core/store/ChatEntry'
import { store } from '#/core/store/store'
import { serverTime, steadyTime } from '#/platform/phoneClock'

/** Adds a line, sent or received just now, to the chat of a trip. */
export function keepChatMessage(tripId: Id, sender: string, text: string): void {
  const _id = Math.random().toString(36).slice(2)
  store.dispatch({
    type: CHAT_ADD_MESSAGE,
    payload: { _id, text, createdAt: new Date(serverTime()), user: { _id: sender }, tripId },
  })
}

/** The job that a chat with these params is about: the one in hand where they name none. */
export const jobOfChat = (params: RouteParams['Chat']): Id =>
  params?.tripId ?? store.getState().trip.currentTrip.id ?? ''

export type RidersLine = { tripId: Id; sender: string; text: string }

/** A line of the rider may come by the link, in a push message and with a tapped notice. */
type Road = 'link' | 'push' | 'tap'

const isSameLine = (one: RidersLine, other: RidersLine) =>
  isSameId(one.tripId, other.tripId) && one.sender === other.sender && one.text === other.text

/** Milliseconds between the roads. What comes twice by one of them, the rider has written twice. */
const APART = 60_000
const heard: { line: RidersLine; roads: Set<Road>; at: number }[] = []

/** Adds a line of the rider to his chat. False if another road has brought it, for as long as this one may have taken. */
export function receiveLine(line: RidersLine, road: Road, age = 0): boolean {
  const at = steadyTime()
  const known = heard.find(
    other => at - other.at < APART + age && isSameLine(other.line, line) && !other.roads.has(road),
  )
  known?.roads.add(road)
  if (known) return false
  heard.push({ line, roads: new Set([road]), at })
  keepChatMessage(line.tripId, line.sender, line.text)
  return true
}

/** The line that a push message or a notice holds; nothing where it names no trip or rider, or is the driver's own. */
export function readLine({
  data = '',
  message = '',
  text = '',
}: Record<string, string>): RidersLine | undefined {
  try {
    const { trip_id, driver_id: sender, message: words } = JSON.parse(data)
    const areIds = [trip_id, sender].every(id => id && isId(id))
    if (!areIds || isSameId(sender, store.getState().session.user?.id)) return undefined
    return { tripId: trip_id, sender: String(sender), text: String(words || message || text) }
  } catch {
    return undefined
  }
}

/** The page that had the line may have been closed since it showed the notice. */
export function keepTappedLine(line: RidersLine): void {
  const isKept = ({ tripId, user, text }: ChatEntry) => isSameLine({ tripId, sender: user._id, text }, line)
  if (!store.getState().chats.chats.some(isKept)) receiveLine(line, 'tap')
}

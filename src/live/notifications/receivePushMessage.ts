import { isId } from '#/base/ids'
import { readJson } from '#/base/readJson'
import { NOTIFICATION_TYPE, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { EventBus } from '#/core/EventBus'
import type { JobNewsName, LiveEventBody } from '#/core/liveEvents'
import { store } from '#/core/store/store'
import { readLine, receiveLine } from '#/live/events/chatLines'
import { jobsNamedBy } from '#/live/events/jobsNamedBy'
import { dropJob } from '#/live/inHand/heldJobs'
import { noteReadLoss } from '#/live/inHand/lastWord'
import { noticeIdOf } from '#/platform/matters'
import { serverTime } from '#/platform/phoneClock'
import { isFresh, wordsOf } from '#/platform/pushMessage'
import { untilLoaded } from '#/platform/untilLoaded'
import { handleRedirection } from './handleRedirection'
import type { ReceivedNotification } from './NotificationService'
import { endAfterGlance, restoreNotice } from './notices'
import { sendNotification } from './PushNotificationHandler'
import { passToSupportChat } from './passToSupportChat'

type JobNews = LiveEventBody<JobNewsName>

type PushData = NonNullable<ReceivedNotification['data']>

const postEmpty = (key: JobNewsName) => () => EventBus.post(key, {})

/** Reads the record in a message's data. Returns nothing if it cannot be read, or if its job's id is not valid. */
function recordOf({ data = '' }: PushData): JobNews {
  try {
    const record = readJson<JobNews>(data)
    const ids = [record?.trip_id, record?.details?.id]
    return ids.every(id => !id || isId(id)) ? record : undefined
  } catch {
    return undefined
  }
}

const postRecord = (key: JobNewsName) => (data: PushData) => {
  const record = recordOf(data)
  if (record === undefined) console.warn('A push message that cannot be read', key)
  else EventBus.post(key, record)
}

async function takeOffline(): Promise<void> {
  // Only loaded when it is needed, so that the script of the first screen stays small.
  const channel = await untilLoaded(() => import('#/live/channel/goOffline'))
  // The driver may have signed out meanwhile.
  if (store.getState().session.user?.id) channel.takeOffline({ isKept: true })
}

/**
 * An order was cancelled. The phone drops it here, because no screen of the order may be open, and because no other
 * message comes while the live link is down.
 */
function cancelOrder(data: PushData): void {
  postRecord('DELonAdminCancel')(data)
  const id = recordOf(data)?.details?.id
  if (id) dropJob({ type: TRIP_TYPE_FOOD_DELIVERY, id })
}

/** What the phone does when a message of this type arrives, besides showing it. */
const actions = new Map<string | undefined, (data: PushData) => void>([
  ['destination_change', postEmpty('destination_change')],
  [NOTIFICATION_TYPE.delivery_admin_cancelled, cancelOrder],
  [NOTIFICATION_TYPE.account_blocked, takeOffline],
  [NOTIFICATION_TYPE.vehicleTypeChanged, takeOffline],
  [NOTIFICATION_TYPE.ChangeVehicleTypeOnceArrived, postRecord('vehicletype_change')],
  [NOTIFICATION_TYPE.RentalChangeVehicleTypeOnceArrived, postRecord('r_vehicletype_change')],
  [NOTIFICATION_TYPE.ChangeLuggageOnceArrived, postEmpty('luggage_change')],
  [NOTIFICATION_TYPE.on_driver_change, postRecord('driver_change')],
])

/**
 * The types of messages that tell the driver that a job is no longer his. He may have learnt it in another way before.
 */
const LOSSES: readonly (string | undefined)[] = [
  NOTIFICATION_TYPE.delivery_admin_cancelled,
  NOTIFICATION_TYPE.on_driver_change,
]

/**
 * Whether this message tells the driver of a lost job that he already knows of. If he does not, the phone notes that he
 * knows of it now.
 */
function isKnownLoss(data: PushData): boolean {
  const record = LOSSES.includes(data.type) ? recordOf(data) : undefined
  const areNews = jobsNamedBy(record ?? {}).map(noteReadLoss)
  return areNews.includes(false)
}

const handleNotificationData = (data: PushData) => actions.get(data.type)?.(data)

/** Handles a push message, or a tap on a notice. */
export function receivePushMessage(notification: ReceivedNotification): void {
  const { data, userInteraction, wasShown } = notification
  if (userInteraction) handleRedirection(notification)
  if (userInteraction || !data || passToSupportChat(notification)) return
  const id = noticeIdOf(notification)
  const line = data.type === NOTIFICATION_TYPE.Chat ? readLine(data) : undefined
  // The live link may have brought the same line of the chat before. Then the driver needs no second notice.
  if (line && !receiveLine(line, 'push')) {
    if (wasShown && id) restoreNotice(id)
    return
  }
  const notice = isFresh(data, serverTime()) ? wordsOf(data, EditionConfig.appDisplayName) : undefined
  // If the service worker has already shown this message, its notice has replaced an earlier one. `restoreNotice`
  // brings that back if the message is no news.
  if (notice?.message && isKnownLoss(data)) {
    if (wasShown && id) restoreNotice(id)
  } else if (notice && !wasShown) sendNotification({ id, ...notice, userInfo: data, soundName: data.sound })
  endAfterGlance()
  handleNotificationData(data)
}

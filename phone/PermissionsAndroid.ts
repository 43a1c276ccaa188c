import type { Permission, PermissionStatus, PermissionsAndroidStatic } from 'react-native'
import { phoneSwitches } from './phoneSwitches'

const PERMISSIONS = {
  ACCESS_BACKGROUND_LOCATION: 'android.permission.ACCESS_BACKGROUND_LOCATION',
  ACCESS_COARSE_LOCATION: 'android.permission.ACCESS_COARSE_LOCATION',
  ACCESS_FINE_LOCATION: 'android.permission.ACCESS_FINE_LOCATION',
  CAMERA: 'android.permission.CAMERA',
  POST_NOTIFICATIONS: 'android.permission.POST_NOTIFICATIONS',
  READ_CONTACTS: 'android.permission.READ_CONTACTS',
  READ_EXTERNAL_STORAGE: 'android.permission.READ_EXTERNAL_STORAGE',
  READ_MEDIA_IMAGES: 'android.permission.READ_MEDIA_IMAGES',
  WRITE_EXTERNAL_STORAGE: 'android.permission.WRITE_EXTERNAL_STORAGE',
} as const satisfies Partial<PermissionsAndroidStatic['PERMISSIONS']>

const RESULTS = { GRANTED: 'granted', DENIED: 'denied', NEVER_ASK_AGAIN: 'never_ask_again' } as const

/** A permission for which the browser can ask the driver ahead of its use. */
type Gate = { ask(): Promise<boolean>; state(): Promise<PermissionState> }

const queryState = async (name: PermissionName) => (await navigator.permissions.query({ name })).state

const ALLOWED_POSITION = 'position-allowed'
let hasRefusedPosition = false

/** Whether the browser has refused the phone's position to this page, and not given one since. */
export const isPositionRefused = (): boolean => hasRefusedPosition

/**
 * Remembers whether the last question for the phone's position was allowed. Some browsers never tell: their state stays
 * "prompt", whatever the driver has answered.
 */
export function notePosition(isAllowed: boolean): void {
  hasRefusedPosition = !isAllowed
  try {
    if (isAllowed) localStorage.setItem(ALLOWED_POSITION, 'yes')
    else localStorage.removeItem(ALLOWED_POSITION)
  } catch {
    // Without storage the driver is only asked more often.
  }
}

/**
 * Asks the browser for the phone's position, once. The browser ends its search only after it has called back, and whoever
 * asks before that may wait until the phone moves. So this settles a moment later.
 */
export const askForPosition = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      position => setTimeout(resolve, 0, position),
      error => setTimeout(reject, 0, error),
      options,
    ),
  )

const position: Gate = {
  async ask() {
    // Without high accuracy, a browser may give a rough position from then on.
    const options = { enableHighAccuracy: true, maximumAge: Number.POSITIVE_INFINITY, timeout: 1 }
    const isAllowed = await askForPosition(options).then(
      () => true,
      ({ code, PERMISSION_DENIED }: GeolocationPositionError) => code !== PERMISSION_DENIED,
    )
    notePosition(isAllowed)
    return isAllowed
  },
  async state() {
    const state = await queryState('geolocation')
    return state === 'prompt' && localStorage.getItem(ALLOWED_POSITION) ? 'granted' : state
  },
}

const camera: Gate = {
  async ask() {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true })
    for (const track of stream.getTracks()) track.stop()
    return true
  },
  state: () => queryState('camera'),
}

/** Milliseconds after which a question that the driver leaves open counts as seen. */
const LONGEST_LOOK = 10_000

let noteSeen = () => {}
/**
 * Resolves when the driver has answered the browser's question for notifications, or has left it open for ten seconds. Some
 * browsers show no more of it than a small bar.
 */
export const sawNotificationQuestion = new Promise<void>(resolve => {
  noteSeen = resolve
})

async function askForNotifications(): Promise<NotificationPermission> {
  setTimeout(noteSeen, LONGEST_LOOK)
  try {
    return await Notification.requestPermission()
  } finally {
    noteSeen()
  }
}

let waitingQuestion: Promise<NotificationPermission> | undefined

/**
 * Asks at the next click, and only once: some browsers put this question only while the driver touches the page, and
 * refuse it in his name at any other time.
 */
function askAtNextClick(): Promise<NotificationPermission> {
  waitingQuestion ??= new Promise(resolve =>
    window.addEventListener('click', () => resolve(askForNotifications()), {
      capture: true,
      once: true,
    }),
  )
  return waitingQuestion
}

const notifications: Gate = {
  async ask() {
    const isToWait = globalThis.Notification?.permission === 'default' && !navigator.userActivation.isActive
    return (await (isToWait ? askAtNextClick() : askForNotifications())) === 'granted'
  },
  async state() {
    return Notification.permission === 'default' ? 'prompt' : Notification.permission
  },
}

/**
 * The browser's permission for each of react-native's. Files and contacts need none: the driver chooses them himself in
 * the browser's own dialogs.
 */
const gates: Partial<Record<Permission, Gate>> = {
  [PERMISSIONS.ACCESS_BACKGROUND_LOCATION]: position,
  [PERMISSIONS.ACCESS_COARSE_LOCATION]: position,
  [PERMISSIONS.ACCESS_FINE_LOCATION]: position,
  [PERMISSIONS.CAMERA]: camera,
  [PERMISSIONS.POST_NOTIFICATIONS]: notifications,
}

/** Some browsers do not reveal the state of a permission. */
const stateOf = (gate: Gate): Promise<PermissionState> => gate.state().catch(() => 'prompt')

async function check(permission: Permission): Promise<boolean> {
  const answer = phoneSwitches.permissions[permission]
  if (answer) return answer === RESULTS.GRANTED
  const gate = gates[permission]
  return !gate || (await stateOf(gate)) === 'granted'
}

async function request(permission: Permission): Promise<PermissionStatus> {
  const answer = phoneSwitches.permissions[permission]
  if (answer) return answer
  const gate = gates[permission]
  if (!gate || (await gate.ask().catch(() => false))) return RESULTS.GRANTED
  return (await stateOf(gate)) === 'denied' ? RESULTS.NEVER_ASK_AGAIN : RESULTS.DENIED
}

async function requestMultiple(permissions: Permission[]) {
  const answers: Partial<Record<Permission, PermissionStatus>> = {}
  // One after the other, so that the driver sees one question at a time.
  for (const permission of permissions) answers[permission] = await request(permission)
  return answers
}

export const PermissionsAndroid = { PERMISSIONS, RESULTS, check, request, requestMultiple }

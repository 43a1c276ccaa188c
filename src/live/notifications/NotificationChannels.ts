import { EditionConfig } from '#/config/edition/EditionConfig'
import type { NotificationChannel } from '#/platform/localNotifications'

const { appDisplayName } = EditionConfig

/** The channel of all notifications that name no other one. */
export const DEFAULT_CHANNEL = '102'

/** The kinds of notifications, as the driver sees them in his phone's settings. */
export const NotificationChannels: readonly NotificationChannel[] = [
  {
    id: DEFAULT_CHANNEL,
    name: `${appDisplayName} - Notifications`,
    description: `${appDisplayName} - Notifications`,
    soundName: 'default',
    vibrates: true,
  },
  {
    id: '103',
    name: `${appDisplayName} - New Request Notifications`,
    description: `${appDisplayName} -New Request Notifications`,
    soundName: 'broadcast_sound',
    vibrates: true,
  },
  {
    id: '104',
    name: `${appDisplayName} - Schedule Confirmation Notification`,
    description: `${appDisplayName} -Schedule Confirmation Notification`,
    soundName: 'new_request_sound',
    vibrates: true,
  },
]

import type { MqttBridge } from './MqttBridge'

/** What the live channel remembers until the page ends, even if the link is closed and opened anew. */
export const liveState = {
  /** Made whenever the link is started. Absent before the first start. */
  bridge: undefined as MqttBridge | undefined,
  /** The `steadyTime` at which the link broke. Absent while it is up. */
  lostAt: undefined as number | undefined,
  /** A notice has told the driver that the link is lost, because he was looking at another application. */
  isLossTold: false,
  /** The topic to which the driver's positions are reported. Set whenever the link is started. */
  locationTopic: '',
  /** The start of the current online period in Unix seconds, or 0 if none is known. */
  onlineHoursStamp: 0,
  /** The `steadyTime` of the first position outside the operation area, or 0 while the driver is inside. */
  OperationAreaTimer: 0,
}

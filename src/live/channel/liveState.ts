import type { MqttBridge } from './MqttBridge'

/** What the live channel knows for as long as the script runs; starts and stops keep all of it but the bridge. */
export const liveState = {
  /** Made by the latest start; none before the first. */
  bridge: undefined as MqttBridge | undefined,
  /** The `steadyTime` at which the link broke; none while it is up. */
  lostAt: undefined as number | undefined,
  /** A notice has told the driver of the loss, who looked elsewhere. */
  isLossTold: false,
  /** Where the driver's positions are reported, as the latest start chose it. */
  locationTopic: '',
  /** Unix seconds of the start of the online period; 0 when none is known. */
  onlineHoursStamp: 0,
  /** The `steadyTime` of the first position outside the operation area; 0 while inside. */
  OperationAreaTimer: 0,
}

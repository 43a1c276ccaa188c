import { device } from '#/platform/device'
import { type LogPriority, RemoteLogModule } from './RemoteLogModule'

type Data = Record<string, unknown>

const write = (priority: LogPriority) => (tag: string, data: Data) => {
  if (device.isAndroid) RemoteLogModule.remoteLog(tag, data, priority)
}

/** Tagged records for the remote log service. No caller waits for them, and none hears of their failure. */
export const RemoteLogger = {
  v: write(2),
  d: write(3),
  i: write(4),
  w: write(5),
  e: write(6),

  setRemoteLogger(): void {
    if (device.isAndroid) RemoteLogModule.setRemoteLogger()
  },

  /** Adds an attribute to every later record. */
  setDefaultAttribute(key: string, value: string): void {
    if (device.isAndroid) RemoteLogModule.setDefaultAttribute(key, value)
  },
}

/** Writes to the debug console. Others know it by its name: keep it, but build nothing on it. */
export const logger = (message: string, ...values: unknown[]): void => console.log(message, values)

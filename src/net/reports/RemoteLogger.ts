import { device } from '#/platform/device'
import { type LogPriority, RemoteLogModule } from './RemoteLogModule'

type Data = Record<string, unknown>

const write = (priority: LogPriority) => (tag: string, data: Data) => {
  if (device.isAndroid) RemoteLogModule.remoteLog(tag, data, priority)
}

/**
 * Writes tagged records to the remote log service, but only on Android phones. Callers do not wait for them, and are
 * not told if they fail.
 */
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

/** Writes to the debug console. Other code may know it by its name, so keep it. Build nothing on it. */
export const logger = (message: string, ...values: unknown[]): void => console.log(message, values)

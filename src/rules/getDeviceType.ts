import { device } from '#/platform/device'

/** The server's letter for the phone's system. */
export const getDeviceType = (): 'A' | 'I' => (device.isAndroid ? 'A' : 'I')

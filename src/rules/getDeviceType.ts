import { device } from '#/platform/device'

/** The phone's system as the server writes it. */
export const getDeviceType = (): 'A' | 'I' => (device.isAndroid ? 'A' : 'I')

/** The phone's system. Code that differs by system asks here: on the web react-native's own `Platform` says "web". */
const os: 'android' | 'ios' = 'android'

export const device = {
  os,
  apiLevel: 34,
  isAndroid: (os as string) === 'android',
  isIOS: (os as string) === 'ios',
}

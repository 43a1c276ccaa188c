// Not through the package's index, which the service worker cannot load.
export { isIPhone } from 'phone-views/phoneSystem'

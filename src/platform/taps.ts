export { holdTapsToTheirStart, isTap } from 'phone-views'

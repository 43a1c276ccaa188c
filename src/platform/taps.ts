export { endPresses, holdTapsToTheirStart, isTap } from 'phone-views'

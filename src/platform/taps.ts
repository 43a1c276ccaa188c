export { endPresses, holdTapsToTheirStart, isMeant, isTap } from 'phone-views'

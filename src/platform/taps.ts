export { endPresses, HURRY, holdTapsToTheirStart, isMeant, isTap } from 'phone-views'

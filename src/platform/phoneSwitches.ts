export { phoneSwitches } from 'phone-views'

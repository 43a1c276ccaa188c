/** Leaves the application; `onExit` hears of it and ends what would go on by itself. */
export { exitApp, onExit } from 'phone-views'
export { restartApp } from './restartApp'

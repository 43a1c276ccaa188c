export { apiCall } from './apiCall'
export { appConfig } from './Environment'
export { logger } from './logger'
export { Slack } from './Slack'

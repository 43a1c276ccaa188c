export { logger } from './reports/logger'
export { Slack } from './reports/Slack'
export { apiCall } from './request/apiCall'
export { appConfig } from './request/Environment'

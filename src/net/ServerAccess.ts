// Others know this by its name: keep it, but build nothing on it.

export { logger } from './reports/RemoteLogger'
export { Slack } from './reports/Slack'
export { apiCall } from './request/apiCall'
export { appConfig } from './request/Environment'

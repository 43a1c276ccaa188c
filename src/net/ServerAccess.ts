// Other code may import this module by its name, so keep it. Build nothing on it.

export { logger } from './reports/RemoteLogger'
export { Slack } from './reports/Slack'
export { apiCall } from './request/apiCall'
export { appConfig } from './request/Environment'

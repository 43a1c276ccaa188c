// Other code may import this module by its name, so keep it. Build nothing on it: import each helper from its own
// module.

import isEqual from 'fast-deep-equal'
import { isEmpty } from '#/base/isEmpty'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { encrypt } from '#/platform/encrypt'
import { XmlToObject } from '#/platform/xml'
import * as amounts from '#/rules/amounts'
import * as authAttempts from '#/rules/authAttempts'
import { getEnableServices, getPaymentConstants } from '#/rules/companyOffers'
import * as dates from '#/rules/dates'
import * as distances from '#/rules/distances'
import * as durations from '#/rules/durations'
import { getDeviceType } from '#/rules/getDeviceType'
import { getEncryptedTimeStamp } from '#/rules/getEncryptedTimeStamp'
import { isOnTrip } from '#/rules/isOnTrip'
import * as tripTexts from '#/rules/tripTexts'
import * as validators from '#/rules/validators'
import * as walletTexts from '#/rules/walletTexts'
import * as toasts from '#/ui/dialogs/toasts'
import * as callMasking from './callMasking'
import * as calls from './calls'
import { checkForPaymentGatewayInitialization } from './checkForPaymentGatewayInitialization'
import * as navigationApps from './navigationApps'
import * as phoneChecks from './phoneChecks'
import { showServiceNotAvailableDailog, showSessionExpireDailog } from './sessionEnd'
import * as tripSharing from './tripSharing'

export const Utils = {
  ...toasts,
  ...validators,
  ...phoneChecks,
  ...authAttempts,
  ...dates,
  ...durations,
  ...amounts,
  ...distances,
  ...tripTexts,
  ...walletTexts,
  ...calls,
  ...callMasking,
  ...navigationApps,
  ...tripSharing,
  isEmpty,
  isEqual,
  isOnTrip,
  getEnableServices,
  getDeviceType,
  getDeviceInfo,
  getEncryptedTimeStamp,
  getPaymentConstants,
  checkForPaymentGatewayInitialization,
  XmlToObject,
  encrypt,
  showSessionExpireDailog,
  showServiceNotAvailableDailog,

  /** Does nothing: the application writes no log file. */
  async writeLogFile(_text: string): Promise<void> {},
}

/*
 * Gathers helpers from many modules into one object, so that a screen needs a single import.
 * Modules whose exports all belong here are spread into it; from the others only the named helpers
 * are taken. If two spread modules export the same name, the later one wins without a warning at
 * run time, so a new export needs a name that is still free. The spread copies values when this
 * module loads: a variable that its own module reassigns later would keep its old value here.
 */
import isEqual from 'fast-deep-equal'
import { isEmpty } from '#/base/isEmpty'
import * as amounts from '#/config/utils/amounts'
import * as authAttempts from '#/config/utils/authAttempts'
import { getEnableServices, getPaymentConstants } from '#/config/utils/companyOffers'
import * as dates from '#/config/utils/dates'
import * as distances from '#/config/utils/distances'
import * as durations from '#/config/utils/durations'
import { getDeviceType } from '#/config/utils/getDeviceType'
import { getEncryptedTimeStamp } from '#/config/utils/getEncryptedTimeStamp'
import { isOnTrip } from '#/config/utils/isOnTrip'
import * as tripTexts from '#/config/utils/tripTexts'
import * as validators from '#/config/utils/validators'
import * as walletTexts from '#/config/utils/walletTexts'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { FlashMessage } from '#/ui/dialogs/FlashMessage'
import * as toasts from '#/ui/dialogs/toasts'
import * as callMasking from './callMasking'
import * as calls from './calls'
import { checkForPaymentGatewayInitialization } from './checkForPaymentGatewayInitialization'
import * as navigationApps from './navigationApps'
import * as phoneChecks from './phoneChecks'
import { showServiceNotAvailableDailog, showSessionExpireDailog } from './sessionEnd'
import * as tripSharing from './tripSharing'

/** The helpers that screens share. Each lives in a module of its own, which code below the screens imports. */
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
  showSessionExpireDailog,
  showServiceNotAvailableDailog,

  // Takes the bare text and wraps it in the object that `FlashMessage.show` expects.
  showFlashMessage: (message: string): void => FlashMessage.show({ message }),

  /** Keeps no log on the phone. */
  async writeLogFile(_text: string): Promise<void> {},
}

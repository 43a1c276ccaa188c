/*
 * Gathers helper modules into one flat object, so that a caller reaches any of them through a
 * single import. The spreads copy the exports once, when this module loads, so a later
 * reassignment inside a helper module would not show here. If two modules export the same name,
 * the later spread wins at runtime, and an entry written out below the spreads wins over them all.
 * Check for such a clash before adding an export to a spread module, because it becomes a member
 * here without any change to this list.
 */
import isEqual from 'fast-deep-equal'
import * as amounts from '#/config/amounts'
import * as authAttempts from '#/config/authAttempts'
import * as dates from '#/config/dates'
import * as distances from '#/config/distances'
import * as durations from '#/config/durations'
import { getEnableServices } from '#/config/enabledServices'
import { getDeviceType } from '#/config/getDeviceType'
import { getEncryptedTimeStamp } from '#/config/getEncryptedTimeStamp'
import { getPaymentConstants } from '#/config/getPaymentConstants'
import { getWalletTransactionDesc } from '#/config/getWalletTransactionDesc'
import { isEmpty } from '#/config/isEmpty'
import { isOnTrip } from '#/config/isOnTrip'
import * as tripTexts from '#/config/tripTexts'
import * as validators from '#/config/validators'
import * as walletTexts from '#/config/walletTexts'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { FlashMessage } from '#/ui/FlashMessage'
import * as toasts from '#/ui/toasts'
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
  getWalletTransactionDesc,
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

  // Takes the bare text and wraps it in the object that `FlashMessage.show` expects, so callers
  // here can set nothing but the message.
  showFlashMessage: (message: string): void => FlashMessage.show({ message }),

  /** Keeps no log on the phone. */
  async writeLogFile(_text: string): Promise<void> {},
}

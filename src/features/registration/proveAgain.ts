import { checkFoMaxAttempts } from '#/actions/phoneChecks'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { showFailure } from '#/features/auth/failures'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import type { UnknownCall } from '#/net/request/judge'
import { isBarred } from '#/rules/authAttempts'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { askForToken } from './askForToken'

/** The calls that the server refused because it no longer accepts the newcomer's token. */
let waiting: UnknownCall[] = []

function takeWaiting(): UnknownCall[] {
  const calls = waiting
  waiting = []
  return calls
}

/** Lets the waiting calls fail, because the newcomer has not entered a code. He can press the button again. */
export function stopWaiting(): void {
  for (const call of takeWaiting()) call.fail()
}

/**
 * A registration may take longer than its token lasts. The newcomer then proves his number by a code, and all calls
 * that were refused are sent again.
 */
export function proveAgain(call: UnknownCall): void {
  if (waiting.length > 0) {
    waiting.push(call)
    return
  }
  const { user, registrationData } = store.getState().session
  const { id, dial_code, phone_number } = user ?? {}
  const isAtStep = NavigationService.getScreen()?.name === registrationData?.screen
  if (!id || !dial_code || !phone_number || !isAtStep) {
    call.fail(Strings.something_went_wrong)
    return
  }
  waiting = [call]

  const giveUp = (...failure: Parameters<typeof showFailure>) => {
    showFailure(...failure)
    stopWaiting()
  }
  const goOn = () => {
    const calls = takeWaiting()
    const fail = (...failure: Parameters<typeof showFailure>) => {
      showFailure(...failure)
      for (const each of calls) each.fail()
    }
    ProgressDialog.show()
    askForToken(
      id,
      { dial_code, phone_number },
      () => {
        for (const each of calls) each.repeat(ProgressDialog.hide)
      },
      fail,
    )
  }
  if (isBarred(dial_code, phone_number)) {
    giveUp(Strings.account_blocked_msg)
    return
  }
  if (checkFoMaxAttempts(dial_code, phone_number, true)) {
    stopWaiting()
    return
  }
  showToast(Strings.code_to_go_on)
  openOtpVerification({ dial_code, phone_no: phone_number }, goOn, undefined, giveUp)
}

/**
 * A newcomer who comes back to his registration has no token, since the phone may have changed hands. He enters a code
 * first. If he does not, this step closes again.
 */
export function proveFirst(route: { key: string }, onProved: (endWait: () => void) => void): void {
  if (store.getState().session.token) return
  proveAgain({
    repeat: (onAnswered = () => {}) => onProved(onAnswered),
    fail(message) {
      if (message) showErrorToast(message)
      NavigationService.close(route)
    },
  })
}

/*
 * Holds the state behind the redeem screen: the typed text, the rate of the program and the
 * exchange itself. The rate supplies both the minimum and the value of a point. `redeem` checks
 * the text, opens the progress dialog and sends the request, after which either `finish` or
 * showFailure runs.
 */
import { useCallback, useState } from 'react'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { SpendingValue } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { showFailure } from '#/features/auth/failures'
import { telling } from '#/features/earnings/earningApis'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { rewardApi } from './rewardApi'

export type RedeemRoute = { key: string; params: RouteParams['RedeemPoints'] }

/** As long as the field is empty, the screen shows what this many points are worth. */
const EXAMPLE = '10'

const isWhole = (text: string) => /^\d+$/.test(text)

/**
 * The order matters, since the comparisons need a text that is known to be a whole number. Until
 * the rate is loaded there is no minimum, and that check is skipped. With a minimum of 100 and 250
 * active points, "50" is too little, "300" is too much, and "250" passes with undefined.
 */
function objectionTo(text: string, minimum: SpendingValue['minimum_redeem_point'], activePoints: number) {
  if (!text) return Strings.validation_redeem_points
  if (!isWhole(text) || Number(text) === 0) return Strings.validation_invalid_redeem_points
  if (minimum != null && Number(text) < Number(minimum))
    return Strings.formatString(Strings.validation_minimum_redeem_points, minimum)
  return Number(text) > activePoints ? Strings.validation_exceed_redeem_points : undefined
}

export function useRedeemPoints(route: RedeemRoute) {
  const { rewardProgramId: reward_program_id, activePoints, onRedeemed } = route.params
  const [text, setText] = useState('')
  // useCallback keeps the loader the same as long as the program is the same, so useLoaded does
  // not get a new function at each keystroke.
  const loadRate = useCallback<Load<SpendingValue | undefined>>(
    (onSuccess, onError) => rewardApi.getSpendingValue({ reward_program_id }, onSuccess, telling(onError)),
    [reward_program_id],
  )
  const { data: rate } = useLoaded(loadRate)

  // This closure belongs to the render in which `redeem` was called, so the toast names the number
  // that was sent, even if the field has changed since.
  function finish(): void {
    NavigationService.close(route)
    ProgressDialog.hide()
    showToast(Strings.formatString(Strings.redeem_success_msg, text))
    onRedeemed?.()
  }

  function redeem(): void {
    const objection = objectionTo(text, rate?.minimum_redeem_point, activePoints)
    if (objection) {
      showErrorToast(objection)
      return
    }
    ProgressDialog.show()
    rewardApi.redeemPoints(
      {
        user_id: driverId(),
        reward_program_id,
        user_type: COMMON_USER_TYPE_DRIVER,
        redeem_points: Number(text),
      },
      activePoints,
      finish,
      showFailure,
    )
  }

  const cashback = Number(rate?.cashback)
  const shown = text || EXAMPLE
  // With a cashback of 0.5 and an empty field, the example gives 10 * 0.5 = 5. Text that does not
  // start with a number counts as 0. Without a rate, `cashback` is NaN, and `worth` below stays
  // empty.
  const amount = formatAmount(cashback * (Number.parseInt(shown, 10) || 0))
  return {
    text,
    setText,
    worth: cashback ? Strings.formatString(Strings.n_points_equal_to, shown, amount) : '',
    canRedeem: isWhole(text) && Number(text) > 0,
    redeem,
  }
}

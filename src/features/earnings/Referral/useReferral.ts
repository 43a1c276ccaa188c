/*
 * Loads the driver's referral code and supplies the actions of the referral screen. loadCode
 * reduces an incomplete reply to an empty record, and the hook takes a finished load without a
 * code as the sign to show a notice. The terms are fetched on demand and kept for the next tap.
 */
import { useEffect, useRef } from 'react'
import { isEmpty } from '#/base/isEmpty'
import { USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { ReferralCode } from '#/core/records/promotions'
import { driverId } from '#/features/account/signedIn'
import { shareInvitation, showNotAvailable } from '#/features/earnings/promotions'
import { copyToClipboard } from '#/platform/clipboard'
import { StoreLines } from '#/rules/storePages'
import { Strings } from '#/strings/Strings'
import { showErrorToast, showToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { ReferralApi } from './ReferralApi'

/** If the driver has no referral program, the server sends empty texts. Then this gives an empty record. */
const loadCode: Load<ReferralCode> = (onSuccess, onError) =>
  ReferralApi.getReferralCode(
    { user_id: driverId(), user_type: USER_TYPE_DRIVER },
    (reply = {}) =>
      onSuccess(isEmpty(reply?.referral_code) || isEmpty(reply?.referral_program_id) ? {} : reply),
    onError,
  )

export function useReferral(route: { key: string }) {
  const loaded = useLoaded(loadCode)
  const { referral_code: code = '', referral_program_id } = loaded.data ?? {}
  // A ref is enough, since the terms are not drawn on this screen and storing them needs no
  // render.
  const terms = useRef('')

  // The code is also empty before the load ends, so the status has to be checked too. Otherwise
  // the notice would appear at once.
  const isUnavailable = loaded.status === 'ready' && !code
  const { key } = route
  useEffect(() => {
    if (isUnavailable) showNotAvailable(Strings.refer_n_earn, Strings.refer_not_available_msg, { key })
  }, [isUnavailable, key])

  function showTerms(source: string): void {
    terms.current = source
    NavigationService.push('PromoWebView', { title: Strings.refer_n_earn, source })
  }

  return {
    loaded,
    code,
    async copy() {
      if (await copyToClipboard(code)) showToast(Strings.referral_code_copied)
      else showErrorToast(Strings.something_went_wrong)
    },
    invite: () =>
      shareInvitation(
        Strings.formatString(Strings.refer_share_message, EditionConfig.appDisplayName, code, StoreLines()),
      ),
    openTerms() {
      // The first tap asks the server, and showTerms stores the text and opens it. Later taps open
      // the stored text. Empty terms are asked for again, and without a program id the tap does
      // nothing.
      if (terms.current) showTerms(terms.current)
      else if (referral_program_id)
        ReferralApi.getReferralTerms({ ref_program_id: referral_program_id }, showTerms)
    },
  }
}

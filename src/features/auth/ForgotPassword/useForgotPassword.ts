import { useEffect, useEffectEvent, useState } from 'react'
import { checkFoMaxAttempts } from '#/actions/phoneChecks'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { subCompaniesAt } from '#/features/auth/subCompaniesAt'
import { getLatestLocation } from '#/live/location/LocationService'
import { untilRegionsKnown } from '#/live/location/operationArea'
import { untilAnswered } from '#/net/needs'

type Model = RouteParams['ForgotPassword']['model']

/** The key of the sub-company in whose region the driver is, as soon as it is known. */
function useSubCompanyKey(): string | undefined {
  const [key, setKey] = useState<string>()
  const find = useEffectEvent(async () => {
    await untilAnswered('settings')
    if (store.getState().session.company_config?.module_config.sub_company_enabled !== 'Y') return
    const place = await getLatestLocation()
    await untilRegionsKnown()
    setKey(subCompaniesAt(place, store.getState().session.opearation_region).at(-1)?.company_uuid)
  })
  useEffect(() => {
    find().catch(error => console.log('No position for the sub-company', error))
  }, [])
  return key
}

/** The driver proves by a code that the phone number is his, then chooses a new password. */
export function useForgotPassword({ dial_code, phone_no, user, onPasswordSet }: Model) {
  const company_uuid = useSubCompanyKey()

  const finish = (password: string) => {
    onPasswordSet?.(password)
    // Two screens lie over the sign-in. This closes one of them, and the reset screen closes the other.
    NavigationService.goBack()
  }
  const openReset = () =>
    NavigationService.navigate('ResetPassword', {
      model: { dial_code, phone_no, user_id: user.id, onPasswordSet: finish },
    })

  return function onSubmitClicked() {
    if (checkFoMaxAttempts(dial_code, phone_no)) return
    if (checkFoMaxAttempts(dial_code, phone_no, true)) return
    openOtpVerification({ dial_code, phone_no }, openReset, company_uuid)
  }
}

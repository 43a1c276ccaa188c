import { useNavigation } from '@react-navigation/native'
import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { BuildSettings } from '#/base/BuildSettings'
import { joinWords } from '#/base/joinWords'
import { specialCompanies } from '#/config/company/specialCompanies'
import type { ImageKey } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { type State, setSessionField, store } from '#/core/store/store'
import { maskedNumber } from '#/features/auth/numberProof'
import { getEnableServices } from '#/rules/companyOffers'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

export type IntroPage = { image: ImageKey; title: string; description: string }

const taxiPage = (): IntroPage => ({
  image: 'ic_Intro1Img',
  title: Strings.INTROPAGE1_TITLE,
  description: Strings.INTROPAGE1_DESCRIPTION,
})

/** A page for each kind of work that the company offers, then what every driver gets. */
function introPages(): IntroPage[] {
  const { taxiEnabled, foodEnabled, parcelEnabled } = getEnableServices()
  const pages: (IntroPage | false)[] = [
    taxiEnabled && taxiPage(),
    foodEnabled && {
      image: 'ic_FoodDeliveryIcon',
      title: Strings.INTROPAGE_FOOD,
      description: Strings.INTROPAGE__FOOD_DESCRIPTION,
    },
    parcelEnabled && {
      image: 'ic_intro_parcel',
      title: Strings.INTROPAGE_PARCEL,
      description: Strings.INTROPAGE__PARCEL_DESCRIPTION,
    },
    { image: 'ic_Intro2Img', title: Strings.INTROPAGE2_TITLE, description: Strings.INTROPAGE2_DESCRIPTION },
    { image: 'ic_Intro3Img', title: Strings.INTROPAGE3_TITLE, description: Strings.INTROPAGE3_DESCRIPTION },
  ]
  return pages.filter(page => page !== false)
}

/** Drops what an earlier driver left, but for a registration that is still to be finished. */
function forgetEarlierDriver(): void {
  if (BuildSettings.COMPANY_ID !== specialCompanies.keepsCompany) {
    if (!store.getState().session.registrationData?.screen) store.dispatch(setSessionField('user', {}))
    store.dispatch(setSessionField('company', {}))
  }
  store.dispatch(setSessionField('is_in_queue', false))
}

/** Whose registration it is, by his name and the end of his number. */
function nameOf({ first_name, last_name, dial_code = '', phone_number }: UserRecord): string {
  const phone = phone_number && maskedNumber({ dial_code, phone_no: String(phone_number) })
  // Also among words from right to left its figures keep their order.
  return [joinWords(first_name, last_name), phone && `\u2066${phone}\u2069`].filter(Boolean).join(', ')
}

/** Without an unfinished registration, it asks nothing and gives false. */
function offerToResumeRegistration(onDeclined?: () => void): boolean {
  const { user, registrationData } = store.getState().session
  if (!user?.id || !registrationData?.screen) return false
  confirm({
    title: Strings.PendingRegistration,
    message: [nameOf(user), Strings.PendingRegistrationMsg].filter(Boolean).join('\n'),
    onYes() {
      const pending = store.getState().session.registrationData
      // Whoever holds the phone by now may be somebody else: without a token the step asks for a code first.
      store.dispatch(setSessionField('token', ''))
      if (pending?.screen) NavigationService.push(pending.screen, pending.params)
    },
    onNo() {
      store.dispatch(setSessionField('user', {}))
      store.dispatch(setSessionField('registrationData', {}))
      store.dispatch(setSessionField('token', ''))
      onDeclined?.()
    },
  })
  return true
}

/** Whoever has quit his registration and begins anew would type it all, only to read that his number is taken. */
export function beginRegistration(): void {
  const begin = () => NavigationService.push('RegisterBasicDetails')
  if (!offerToResumeRegistration(begin)) begin()
}

export function useIntro(): IntroPage[] {
  // After a first start without a network the configuration comes while this screen shows, and adds pages.
  useSelector(({ session }: State) => session.company_config)
  const navigation = useNavigation()
  useEffect(() => {
    // A reload has brought the newcomer back to a step above this screen, where all is as it was.
    if (!navigation.isFocused()) return
    forgetEarlierDriver()
    offerToResumeRegistration()
  }, [navigation])
  return introPages()
}

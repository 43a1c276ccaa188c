import { useNavigation } from '@react-navigation/native'
import { useEffect } from 'react'
import { useSelector } from 'react-redux'
import { BuildSettings } from '#/base/BuildSettings'
import { fullName } from '#/base/joinWords'
import { specialCompanies } from '#/config/company/specialCompanies'
import type { ImageKey } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { type State, setSessionField, store } from '#/core/store/store'
import { maskedNumber } from '#/features/auth/numberProof'
import { forgetQueue } from '#/live/location/queue'
import { getEnableServices } from '#/rules/companyOffers'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

export type IntroPage = { image: ImageKey; title: string; description: string }

const taxiPage = (): IntroPage => ({
  image: 'ic_Intro1Img',
  title: Strings.INTROPAGE1_TITLE,
  description: Strings.INTROPAGE1_DESCRIPTION,
})

/** A page for each kind of work that the company offers, then the two pages that every driver sees. */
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

/** Removes what an earlier driver has left in the session, except for a registration that is not finished yet. */
function forgetEarlierDriver(): void {
  if (BuildSettings.COMPANY_ID !== specialCompanies.keepsCompany) {
    if (!store.getState().session.registrationData?.screen) store.dispatch(setSessionField('user', {}))
    store.dispatch(setSessionField('company', {}))
  }
  forgetQueue()
}

/** Says whose registration it is: the name and the last digits of the phone number. */
function nameOf(user: UserRecord): string {
  const { dial_code = '', phone_number } = user
  const phone = phone_number && maskedNumber({ dial_code, phone_no: String(phone_number) })
  // Keeps the digits in their order, also within text from right to left.
  return [fullName(user), phone && `\u2066${phone}\u2069`].filter(Boolean).join(', ')
}

/**
 * Asks the newcomer whether he wants to go on with his unfinished registration. Without one it asks nothing and gives
 * false.
 */
function offerToResumeRegistration(onDeclined?: () => void): boolean {
  const { user, registrationData } = store.getState().session
  if (!user?.id || !registrationData?.screen) return false
  confirm({
    title: Strings.PendingRegistration,
    message: [nameOf(user), Strings.PendingRegistrationMsg].filter(Boolean).join('\n'),
    onYes() {
      const pending = store.getState().session.registrationData
      // The phone may be in other hands by now. Without a token the next step asks for a code first.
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

/**
 * Offers an unfinished registration first. A newcomer who began again would type everything, only to read that his
 * number is taken.
 */
export function beginRegistration(): void {
  const begin = () => NavigationService.push('RegisterBasicDetails')
  if (!offerToResumeRegistration(begin)) begin()
}

export function useIntro(): IntroPage[] {
  // After a first start without a network the configuration comes while this screen shows, and adds pages.
  useSelector(({ session }: State) => session.company_config)
  const navigation = useNavigation()
  useEffect(() => {
    // After a reload a step of the registration may lie above this screen. It goes on as it was, so nothing is cleared
    // here.
    if (!navigation.isFocused()) return
    forgetEarlierDriver()
    offerToResumeRegistration()
  }, [navigation])
  return introPages()
}

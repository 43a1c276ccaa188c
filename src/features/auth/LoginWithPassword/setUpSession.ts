import { checkForPaymentGatewayInitialization } from '#/actions/checkForPaymentGatewayInitialization'
import { welcome } from '#/actions/signOut'
import { BuildSettings } from '#/base/BuildSettings'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { deviceFields } from '#/features/auth/deviceFields'
import { showFailure } from '#/features/auth/failures'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { withoutPassword } from '#/net/clients/fields'
import { loginApi } from '#/net/clients/loginApi'
import { registerApi } from '#/net/clients/registerApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { unblockUser } from '#/rules/authAttempts'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'

type Phone = { dial_code: string; phone_number: string }

/** Puts the company and the token into the session. After that the driver's own records can be requested. */
function openSession(
  { dial_code, phone_number }: Phone,
  company: Id | undefined,
  driver: { attribute: string; id: Id },
  onOpened: () => void,
): void {
  const askToken = () => {
    welcome(driver.id)
    RemoteLogger.setDefaultAttribute(driver.attribute, String(driver.id))
    unblockUser(dial_code, phone_number)
    registerApi.generateToken({ user_id: driver.id }, onOpened, showFailure)
  }
  loginApi.getCompanyDetails({ _path: company }, askToken, showFailure)
}

function openHome(): void {
  ProgressDialog.hide()
  store.dispatch(setSessionField('is_logged_in', true))
  store.dispatch(setSessionField('registrationData', {}))
  checkForPaymentGatewayInitialization(store.getState().session)
  NavigationService.reset('Home')
}

/** Signs in the driver whose password the server has accepted. */
export function loginWithPassword(user: UserRecord & { language?: Id }, phone: Phone) {
  const { id, company_id, language } = user
  if (!id) return showFailure(Strings.something_went_wrong)
  openSession(phone, company_id, { attribute: 'driver_id', id }, () => {
    store.dispatch(setSessionField('user', withoutPassword(user)))
    const { language_id } = store.getState().session
    if (String(language_id ?? '') !== String(language ?? '')) {
      DriverProfileApi.updateDriverApi({ _path: id, language: language_id })
    }
    openHome()
  })
}

/** Signs in the driver whose one-time code the server has accepted, in editions without passwords. */
export function loginWithOTPOnly(id: Id, phone: Phone): void {
  ProgressDialog.show()
  openSession(phone, BuildSettings.COMPANY_ID, { attribute: 'user_id', id }, () => {
    const enter = ({ user }: { user: UserRecord }) => {
      store.dispatch(setSessionField('user', user))
      DriverProfileApi.updateDriverApi({
        _path: id,
        language: store.getState().session.language_id,
        ...deviceFields(),
        user_type: Number(COMMON_USER_TYPE_DRIVER),
      })
      openHome()
    }
    loginApi.getUserProfileAPI(id, enter, () => ProgressDialog.hide())
  })
}

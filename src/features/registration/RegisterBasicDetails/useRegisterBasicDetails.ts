import { checkFoMaxAttempts, checkForOtherPhoneValidations } from '#/actions/phoneChecks'
import { welcome } from '#/actions/signOut'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER, DRIVER_REGISTER_BASIC } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { CountryRecord } from '#/config/look/countries'
import { keepAsker } from '#/core/navigation/asker'
import type { UserRecord } from '#/core/records/driver'
import { deviceFields } from '#/features/auth/deviceFields'
import { BARRED, INVALID_CREDENTIALS, NO_SUCH_USER, showFailure } from '#/features/auth/failures'
import { useReturnToProof } from '#/features/auth/numberProof'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { isAllowedPassword, passwordRuleText } from '#/features/auth/passwordRule'
import { askForToken } from '#/features/registration/askForToken'
import { noteMissingSteps } from '#/features/registration/missingSteps'
import { RegistrationFlow } from '#/features/registration/RegistrationFlow'
import { loginApi, type PhoneOwner } from '#/net/clients/loginApi'
import type { NewDriver } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { untilAnswered } from '#/net/needs'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { isBarred } from '#/rules/authAttempts'
import { validateEmail, validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showWarningToast } from '#/ui/dialogs/toasts'
import { type Form, useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'
import { withPlainDigits } from '#/ui/inputs/inputFilters'
import { useKeptPhotos } from '#/ui/photos/useKeptPhotos'
import type { StoreProps } from '#/ui/screen/WarpperComponent'
import { useDivisions } from './useDivisions'

/**
 * How far the registration of a phone number has come: the code was accepted, the account was requested, or the account
 * is there. An account that was there before is noted as its `owner`'s, until the newcomer has proved by a code that he
 * is this owner.
 */
type Standing = 'proved' | 'asked for' | { owner: Id } | Account
type Account = { account: Id; isOld?: boolean }

const isOwned = (standing: Standing | undefined): standing is { owner: Id } =>
  typeof standing === 'object' && 'owner' in standing

const numberOf = ({ dial_code, phone_number }: NewDriver) => dial_code + phone_number

const blank = {
  firstName: '',
  lastName: '',
  email: '',
  mobileNumber: '',
  address: '',
  password: '',
  referralCode: '',
}

function passwordFault(password: string): string | undefined {
  if (EditionConfig.loginWithOTPOnly) return undefined
  if (!password) return Strings.validation_password
  return isAllowedPassword(password) ? undefined : passwordRuleText()
}

/** Shows the first fault in what the driver has typed. Returns true if there is none. */
function checkTexts(driver: NewDriver, { refuse }: Form<keyof typeof blank>): boolean {
  const { email, phone_number } = driver
  if (!driver.first_name) return refuse('firstName', Strings.validation_firstname)
  if (!driver.last_name) return refuse('lastName', Strings.validation_lastname)
  if (email && !validateEmail(email)) return refuse('email', Strings.validation_invalid_email)
  if (!email && EditionConfig.emailRequired) return refuse('email', Strings.validation_email)
  if (!driver.dial_code) {
    showErrorToast(Strings.validation_phone)
    return false
  }
  if (!phone_number) return refuse('mobileNumber', Strings.validation_phone)
  if (!validateMobileNumber(phone_number)) return refuse('mobileNumber', Strings.validation_invalid_phone)
  if (checkForOtherPhoneValidations(phone_number.charAt(0))) return false
  if (!driver.address && !EditionConfig.addressOptional) return refuse('address', Strings.validation_address)
  const fault = passwordFault(driver.password)
  return fault ? refuse('password', fault) : true
}

/**
 * Gets the token that the later steps need, and opens the next step, if there is one. For an old account the server
 * already has some of the steps, and the newcomer is not asked for those again.
 */
async function enterNextStep(
  { account, isOld }: Account,
  driver: NewDriver,
  onNoToken: typeof showFailure,
): Promise<void> {
  // The newcomer has just joined his company, and only the settings of that company say which step is next.
  if (!(await untilAnswered('settings'))) return showFailure(Strings.something_went_wrong)
  if (!RegistrationFlow.hasNextScreen(DRIVER_REGISTER_BASIC)) {
    RegistrationFlow.showRegisterCompleteDialog()
    ProgressDialog.hide()
    return
  }
  const moveOn = () => {
    ProgressDialog.hide()
    RegistrationFlow.navigateToNextScreen(DRIVER_REGISTER_BASIC)
  }
  const findMissing = () =>
    keepAsker(noteMissingSteps(account)).then(moveOn, failure =>
      showFailure(failure instanceof Error ? failure.message : failure),
    )
  // From now on the server calls this number taken. If the token never comes, the newcomer can go on from the landing
  // screen.
  if (!isOld) RegistrationFlow.noteNextScreen(DRIVER_REGISTER_BASIC)
  askForToken(account, driver, isOld ? findMissing : moveOn, onNoToken)
}

/** What the phone itself knows of an account whose record the server has not sent. */
const accountOf = ({ first_name, last_name, email }: NewDriver, id: Id): UserRecord => ({
  id,
  first_name,
  last_name,
  email,
})

const askOwner = (
  { dial_code, phone_number, user_type }: NewDriver,
  ...callbacks: [onSuccess: (owner: PhoneOwner | undefined) => void, onError: typeof showFailure]
) => loginApi.checkPhoneNumber({ dial_code, phone_number, user_type: Number(user_type) }, ...callbacks)

/**
 * The server checks the phone number, and the newcomer proves by a code that it is his. Then the photo is uploaded and
 * the account is made.
 */
export function useRegisterBasicDetails({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const form = useKeptForm(blank)
  const divisions = useDivisions()
  const [gender, setGender] = useKept<NewDriver['gender']>('gender', '')
  const [chosenCountry, setChosenCountry] = useKept<CountryRecord | undefined>('country', undefined)
  const country = chosenCountry ?? session.default_country
  const { photos, pick } = useKeptPhotos()
  const photo = photos.driver
  const [standings, setStandings] = useKept<Partial<Record<string, Standing>>>('standings', {})

  const note = (driver: NewDriver, standing?: Standing) =>
    setStandings(before => ({ ...before, [numberOf(driver)]: standing }))

  /**
   * Each load of the settings puts another country into the session. With the dial code of that country the number
   * would be somebody else's, so the newcomer's own choice is kept here.
   */
  function keepCountry(chosen: CountryRecord) {
    setChosenCountry(chosen)
    setSession('default_country', chosen)
  }

  const newDriver = (
    { firstName, lastName, email, mobileNumber, address, password, referralCode } = form.values,
  ): NewDriver => ({
    first_name: firstName.trim(),
    last_name: lastName.trim(),
    email: email.trim(),
    address: address.trim(),
    password: password.trim(),
    dial_code: country?.code ?? '',
    phone_number: mobileNumber.trim(),
    user_type: COMMON_USER_TYPE_DRIVER,
    ...deviceFields(),
    device_id: session.fcmToken || undefined,
    referral_code: withPlainDigits(referralCode),
    gender,
    operator_id: divisions.operator?.id,
  })

  const refuseToken =
    (driver: NewDriver): typeof showFailure =>
    (message, errorCode) => {
      // The company may let him in again. So the next press asks first how his account stands.
      if (errorCode === BARRED) note(driver)
      showFailure(message, errorCode)
    }

  function goOnAs(driver: NewDriver, user: UserRecord, isOld = false) {
    const { dial_code, phone_number } = driver
    const { id = '' } = user
    welcome(id)
    // Kept as the newcomer has typed it: another code may have to be sent, and the server accepts the number only in
    // this form.
    setSession('user', { ...user, dial_code, phone_number })
    const account = { account: id, isOld }
    note(driver, account)
    enterNextStep(account, driver, refuseToken(driver))
  }

  /**
   * The number was free, and the driver has proved that it is his. So if an account has it now, that is the one he
   * asked for.
   */
  function findAccount(driver: NewDriver, onMissing: () => void) {
    askOwner(
      driver,
      owner => (owner?.id ? goOnAs(driver, accountOf(driver, owner.id)) : onMissing()),
      (message, errorCode) => (errorCode === NO_SUCH_USER ? onMissing() : showFailure(message, errorCode)),
    )
  }

  function createAccount(driver: NewDriver, isJustProved = false) {
    function onFailure(message: string, errorCode?: number) {
      if (errorCode === undefined) return findAccount(driver, () => showFailure(message))
      // The server may no longer accept a code that was entered some time ago. Then the next press sends another one.
      note(driver, isJustProved ? 'proved' : undefined)
      showFailure(message, errorCode)
    }
    function registerDriver(image?: string) {
      note(driver, 'asked for')
      registerApi.registerDriver({ ...driver, image }, user => goOnAs(driver, user), onFailure)
    }
    const endWait = ProgressDialog.show()
    // An upload that fails tells the driver why by itself.
    if (photo) uploadImageOnS3(photo, 'profile', 'driver').then(registerDriver, endWait)
    else registerDriver()
  }

  const onVerified = (driver: NewDriver, standing: Standing | undefined) => () => {
    if (isOwned(standing)) {
      ProgressDialog.show()
      return goOnAs(driver, accountOf(driver, standing.owner), true)
    }
    if (typeof standing === 'object') return enterNextStep(standing, driver, refuseToken(driver))
    note(driver, 'proved')
    createAccount(driver, true)
  }

  const proveNumber = (driver: NewDriver, standing?: Standing) =>
    openOtpVerification(
      { dial_code: driver.dial_code, phone_no: driver.phone_number },
      onVerified(driver, standing),
    )

  /**
   * The number may be taken by a registration that its owner never finished, here or on another phone. He can neither
   * sign in nor begin again, so he proves by a code that the number is his, and goes on with that registration.
   */
  const meetOwner =
    (driver: NewDriver): typeof showFailure =>
    (message, errorCode) => {
      if (errorCode === undefined) return showFailure(message)
      const refuse = () => showFailure(message, errorCode)
      const meet = ({ id, is_active, is_blocked }: PhoneOwner = {}) => {
        if (!id || Number(is_active) !== 0 || Number(is_blocked) === 1) return refuse()
        if (isBarred(driver.dial_code, driver.phone_number)) return showFailure(Strings.account_blocked_msg)
        const standing = { owner: id }
        note(driver, standing)
        showWarningToast(EditionConfig.loginWithOTPOnly ? Strings.code_to_go_on : Strings.registered_before)
        proveNumber(driver, standing)
      }
      askOwner(driver, meet, (lost, refusal) => (refusal === undefined ? showFailure(lost) : refuse()))
    }

  /**
   * One code may be good for one token only, and the reply with that token may have been lost. The newcomer then enters
   * a new code.
   */
  const askForNewCode = (driver: NewDriver, standing: Standing) => (message: string, errorCode?: number) => {
    if (errorCode !== INVALID_CREDENTIALS) return refuseToken(driver)(message, errorCode)
    if (checkFoMaxAttempts(driver.dial_code, driver.phone_number, true)) return ProgressDialog.hide()
    showWarningToast(Strings.code_once_more)
    proveNumber(driver, standing)
  }

  const entered = newDriver()
  useReturnToProof(
    { dial_code: entered.dial_code, phone_no: entered.phone_number },
    { OtpVerification: () => proveNumber(entered, standings[numberOf(entered)]) },
  )

  function onSubmitClicked() {
    const driver = newDriver()
    const { phone_number, dial_code, email, user_type } = driver
    if (!checkTexts(driver, form) || !divisions.check()) return
    if (!photo && !EditionConfig.profilePicOptional) return showErrorToast(Strings.select_user_image)
    if (country) keepCountry(country)
    const company_uuid = divisions.join()
    const known = standings[numberOf(driver)]
    const standing = isOwned(known) ? undefined : known
    if (!standing && checkFoMaxAttempts(dial_code, phone_number, true)) return

    ProgressDialog.show()
    // The account is there, only the token was missing. The number is not checked again: the server would call it
    // taken.
    if (typeof standing === 'object') return enterNextStep(standing, driver, askForNewCode(driver, standing))
    const goOn = () => (standing ? createAccount(driver) : proveNumber(driver))
    const checkNumber = () =>
      registerApi.checkUserApi(
        { phone_number, email, dial_code, user_type, company_uuid },
        goOn,
        meetOwner(driver),
      )
    if (standing === 'asked for') findAccount(driver, checkNumber)
    else checkNumber()
  }

  return {
    form,
    divisions,
    photo,
    gender,
    setGender,
    country,
    onSubmitClicked,
    onPickImage: () => pick('driver'),
    keepCountry,
  }
}

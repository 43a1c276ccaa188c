import { useRef, useState } from 'react'
import { NavigationService } from '#/app/core/navigation/NavigationService'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER, DRIVER_REGISTER_BASIC } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { checkFoMaxAttempts, checkForOtherPhoneValidations } from '#/config/resources/phoneChecks'
import { validateEmail, validateMobileNumber, validatePassword } from '#/config/utils/validators'
import { deviceFields } from '#/features/auth/deviceFields'
import { showFailure } from '#/features/auth/failures'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import type { NewDriver } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import type { PickedImage } from '#/platform/photos'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Form, useForm } from '#/ui/forms/useForm'
import { pickPhoto } from '#/ui/photos/PhotoPicker'
import type { StoreProps } from '#/ui/screen/WarpperComponent'
import { RegistrationFlow } from '../RegistrationFlow'
import { useDivisions } from './useDivisions'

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
  const { loginWithOTPOnly, specialCharValidation, passwordMinLength, passwordMaxLength } = EditionConfig
  if (loginWithOTPOnly) return undefined
  if (!password) return Strings.validation_password
  if (validatePassword(password)) return undefined
  const rule = specialCharValidation
    ? Strings.validation_invalid_password_with_special_char
    : Strings.validation_invalid_password_length_only
  return Strings.formatString(rule, passwordMinLength, passwordMaxLength)
}

/** Shows the first thing that is wrong with what the driver has typed, and says whether nothing is. */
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

/** With an account the newcomer gets the token that the later steps need, if there are any. */
function enterNextStep(user_id: Id): void {
  if (!RegistrationFlow.hasNextScreen(DRIVER_REGISTER_BASIC)) {
    RegistrationFlow.showRegisterCompleteDialog()
    ProgressDialog.hide()
    return
  }
  const moveOn = () => {
    ProgressDialog.hide()
    RegistrationFlow.navigateToNextScreen(DRIVER_REGISTER_BASIC)
  }
  registerApi.generateToken({ user_id }, moveOn, showFailure)
}

/** The number is checked and proved by a code; then the photo is uploaded and the account is made. */
export function useRegisterBasicDetails({ session, setSession }: Pick<StoreProps, 'session' | 'setSession'>) {
  const form = useForm(blank)
  const divisions = useDivisions()
  const [gender, setGender] = useState<NewDriver['gender']>('')
  const [photo, setPhoto] = useState<PickedImage>()
  /** The accounts that this screen has made, by their numbers. */
  const accounts = useRef(new Map<string, Id>()).current

  const newDriver = (
    { firstName, lastName, email, mobileNumber, address, password, referralCode } = form.values,
  ): NewDriver => ({
    first_name: firstName.trim(),
    last_name: lastName.trim(),
    email: email.trim(),
    address: address.trim(),
    password: password.trim(),
    dial_code: session.default_country?.code ?? '',
    phone_number: mobileNumber.trim(),
    user_type: COMMON_USER_TYPE_DRIVER,
    ...deviceFields(),
    device_id: session.fcmToken || undefined,
    referral_code: referralCode,
    gender,
    operator_id: divisions.operator?.id,
  })

  function createAccount(driver: NewDriver) {
    const registerDriver = (image?: string) =>
      registerApi.registerDriver(
        { ...driver, image },
        user => {
          const { id = '' } = user
          setSession('user', user)
          accounts.set(driver.dial_code + driver.phone_number, id)
          enterNextStep(id)
        },
        showFailure,
      )
    ProgressDialog.show()
    // A failed upload has told the driver why.
    if (photo) uploadImageOnS3(photo, 'profile', 'driver').then(registerDriver, ProgressDialog.hide)
    else registerDriver()
  }

  function onSubmitClicked() {
    const driver = newDriver()
    const { phone_number, dial_code, email, user_type } = driver
    if (!checkTexts(driver, form) || !divisions.check()) return
    if (!photo && !EditionConfig.profilePicOptional) return showErrorToast(Strings.select_user_image)
    const company_uuid = divisions.join()
    if (checkFoMaxAttempts(dial_code, phone_number, true)) return

    ProgressDialog.show()
    // When only the token was missing, the server would now call the driver's own number taken.
    const madeBefore = accounts.get(dial_code + phone_number)
    if (madeBefore !== undefined) return enterNextStep(madeBefore)
    registerApi.checkUserApi(
      { phone_number, email, dial_code, user_type, company_uuid },
      () => openOtpVerification({ dial_code, phone_no: phone_number }, () => createAccount(driver)),
      showFailure,
    )
  }

  return {
    form,
    divisions,
    photo,
    setGender,
    onSubmitClicked,
    onPickImage: () => pickPhoto(setPhoto),
    onClickCountry: () =>
      NavigationService.navigate('SelectCountry', {
        onSelect: country => setSession('default_country', country),
      }),
  }
}

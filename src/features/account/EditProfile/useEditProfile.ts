/*
 * Holds the state of the profile form and carries out its save. A submit first checks the fields,
 * then compares the phone with the stored one; a changed phone must be proved before anything is
 * saved. After that a newly picked photo is uploaded, and its address goes out with the texts in
 * one update. Only when the server has accepted the update do the session's user and the stored
 * picture address change, and only then is the old picture deleted.
 */
import { useRoute } from '@react-navigation/native'
import { useState } from 'react'
import { checkForOtherPhoneValidations } from '#/actions/phoneChecks'
import { COMMON_USER_TYPE_DRIVER } from '#/config/codes/Constants'
import { deleteImageFromS3, getPrefixForProfile } from '#/config/codes/objectKeys'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { countryOfNumber } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import type { Profile } from '#/features/account/PersonalInfo/usePersonalInfo'
import { driverId } from '#/features/account/signedIn'
import { deviceFields } from '#/features/auth/deviceFields'
import { NO_SUCH_USER, showFailure } from '#/features/auth/failures'
import { openOtpVerification } from '#/features/auth/openOtpVerification'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { holds } from '#/net/clients/fields'
import { loginApi } from '#/net/clients/loginApi'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { validateEmail, validateMobileNumber } from '#/rules/validators'
import { Strings } from '#/strings/Strings'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast, showFailureToast, showToast } from '#/ui/dialogs/toasts'
import { useKeptForm } from '#/ui/forms/useForm'
import { useKept } from '#/ui/forms/useKept'
import { useKeptPhotos } from '#/ui/photos/useKeptPhotos'

/**
 * Goes out as `device_id` when the session holds no push token.
 */
const NO_PUSH_TOKEN = '000'

const GENDER_CODES = { Male: 'M', Female: 'F' } as const

const countryOf = (dialCode = '') => countryOfNumber(dialCode, store.getState().session.default_country)

/**
 * Only the last part of the address is used, put behind the profile prefix: from an address that
 * ends in `/a/b.jpg` it takes `b.jpg`. An empty address has no slash, so `lastIndexOf` gives -1
 * and nothing is deleted.
 */
function deletePicture(address: string): void {
  const slash = address.lastIndexOf('/')
  if (slash > 0) deleteImageFromS3(getPrefixForProfile('profile', 'driver') + address.slice(slash + 1))
}

/**
 * The fields are named as the requests name them, so a value can be spread straight into one.
 */
type Phone = { dial_code: string; phone_number: string }

/**
 * A stored number may be numeric or have spaces around it. It becomes trimmed text, as the form's
 * number does, so that 555 and '555' do not count as a change.
 */
const phoneOf = ({ dial_code = '', phone_number = '' }: UserRecord): Phone => ({
  dial_code,
  phone_number: String(phone_number).trim(),
})

/**
 * Calls `onProved` once the server has said that the new number is free, and the driver has entered the code that was
 * sent to his old one.
 */
function proveChange({ dial_code, phone_number }: Phone, next: Phone, onProved: () => void): void {
  const askForCode = () => openOtpVerification({ dial_code, phone_no: phone_number }, onProved)
  ProgressDialog.show()
  // A number is free in two cases: the server answers without an owner's id, or it fails with
  // `NO_SUCH_USER`. Any other failure is shown and ends the change, so `onProved` is not called.
  loginApi.checkPhoneNumber(
    { ...next, user_type: Number(COMMON_USER_TYPE_DRIVER) },
    owner => (owner?.id ? showFailure(Strings.Error_1002) : askForCode()),
    (message, errorCode) => (errorCode === NO_SUCH_USER ? askForCode() : showFailure(message, errorCode)),
  )
}

export function useEditProfile({ user, address, hasOtherGender }: Profile, onSaved?: () => void) {
  const route = useRoute()
  const form = useKeptForm({
    firstName: user.first_name ?? '',
    lastName: user.last_name ?? '',
    email: user.email ?? '',
    address: address ?? '',
    mobileNumber: String(user.phone_number ?? ''),
  })
  // Worked out once, at the first render, so a later change of the session's default country does
  // not alter the form while it is open.
  const [country] = useState(() => countryOf(user.dial_code))
  const [gender, setGender] = useKept('gender', user.gender)
  const { photos, pick } = useKeptPhotos()
  const photo = photos.driver
  // This is state because a save replaces the picture. A second save must then compare with the
  // address saved last, while `user` still holds the one that was loaded.
  const [storedImage, setStoredImage] = useKept('storedImage', user.image ?? '')

  // The checks stop at the first one that fails, so the driver is told of one problem at a time.
  // Their order is that of the fields in the form, except that the phone comes last.
  function isComplete(): boolean {
    const { firstName, lastName, address } = form.values
    const email = form.values.email.trim()
    const number = form.values.mobileNumber.trim()
    if (!firstName) return form.refuse('firstName', Strings.validation_firstname)
    if (!lastName) return form.refuse('lastName', Strings.validation_lastname)
    if (email && !validateEmail(email)) return form.refuse('email', Strings.validation_invalid_email)
    if (!email && EditionConfig.emailRequired) return form.refuse('email', Strings.validation_email)
    if (!address && !EditionConfig.addressOptional) return form.refuse('address', Strings.validation_address)
    // The country is no field of the form, so there is nothing for `form.refuse` to mark, and a
    // toast tells the driver instead.
    if (!country) {
      showErrorToast(Strings.validation_phone)
      return false
    }
    if (!number) return form.refuse('mobileNumber', Strings.validation_phone)
    if (!validateMobileNumber(number)) return form.refuse('mobileNumber', Strings.validation_invalid_phone)
    // This check answers true when it objects, hence the negation. It gets just the first
    // character, such as '0' of '0555', and the number is known not to be empty by now.
    return !checkForOtherPhoneValidations(number.charAt(0))
  }

  /**
   * What a save sends for an empty address or gender. If these could not be loaded, it leaves them out: an empty text
   * would wipe what the server has.
   */
  const empty = address === undefined ? undefined : ''

  // With `hasOtherGender` the field is left out, since the two choices here cannot express what is
  // stored and would overwrite it. Otherwise 'Female' goes out as 'F', and no choice follows the
  // same rule as an empty address.
  function genderToSend() {
    if (hasOtherGender) return undefined
    return gender ? GENDER_CODES[gender] : empty
  }

  // `image` is the address that the profile shall have from now on. `phone` is given only if it
  // has changed; spreading `undefined` adds no fields, so the request then says nothing about the
  // phone.
  function update(image: string, onUpdated: () => void, phone?: Phone): void {
    const { firstName, lastName, email } = form.values
    const shown = { first_name: firstName, last_name: lastName, email, image }
    const keep = (saved: UserRecord = shown) => {
      store.dispatch(setSessionField('user', saved))
      setStoredImage(image)
      // `storedImage` still holds the old address here, because the setter takes effect at the
      // next render. The old file must not go before the server has accepted the new address, or a
      // failed update would leave the profile with a picture that no longer exists. If the address
      // is unchanged, the file is still in use and stays.
      if (storedImage !== image) deletePicture(storedImage)
      onUpdated()
    }
    // The order of the fields matters: `device_id` stands after `deviceFields()` and so wins over
    // one from there.
    DriverProfileApi.updateDriverApi(
      {
        _path: driverId() ?? '',
        ...shown,
        address: form.values.address || empty,
        gender: genderToSend(),
        user_type: COMMON_USER_TYPE_DRIVER,
        ...deviceFields(),
        device_id: store.getState().session.fcmToken || NO_PUSH_TOKEN,
        ...phone,
      },
      keep,
      showFailureToast,
    )
  }

  function finish(): void {
    showToast('Profile Updated Successfully')
    if (!onSaved) return
    NavigationService.close(route)
    onSaved()
  }

  // Without a new photo the stored address is sent again. With one, the upload has to finish
  // first, because the update needs the address that it yields.
  function save(phone?: Phone): void {
    if (!photo) {
      update(storedImage, finish, phone)
      return
    }
    ProgressDialog.show()
    uploadImageOnS3(photo, 'profile', 'driver').then(
      image => update(image, finish, phone),
      // The upload has shown the driver why it failed. The texts are saved, and the form stays open with the photo.
      () => update(storedImage, () => onSaved?.(), phone),
    )
  }

  function onSubmitClicked(): void {
    if (!isComplete()) return
    const phone = { dial_code: country?.code ?? '', phone_number: form.values.mobileNumber.trim() }
    const stored = phoneOf(user)
    // An unchanged phone needs no proof and is not sent. A changed one reaches `save` only through
    // the callback of `proveChange`, so a driver who does not enter the code saves nothing at all,
    // not even his other changes.
    if (holds(stored, phone)) save()
    else proveChange(stored, phone, () => save(phone))
  }

  return {
    form,
    country,
    image: photo?.uri ?? storedImage,
    gender: gender && Strings[gender],
    // The radio group reports the text on the screen, which depends on the language. It is turned
    // back into a fixed key, so that the kept value still fits `GENDER_CODES` and `Strings` in any
    // language.
    onSelectGender: (text: string) => setGender(text === Strings.Male ? 'Male' : 'Female'),
    onPickImage: () => pick('driver'),
    onEditPhoneNumber: () => NavigationService.push('UpdatePhoneNumber'),
    onSubmitClicked,
  }
}

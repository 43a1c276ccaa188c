import { FormScreen } from '#/features/account/FormScreen'
import { PasswordField } from '#/features/auth/PasswordField'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { countryField } from '#/ui/inputs/useDialCode'
import { useUpdatePhoneNumber } from './useUpdatePhoneNumber'

/** Moves the account to another phone number, and signs the driver out. */
export function UpdatePhoneNumber() {
  const { number, secret, country, setCountry, onSubmitClicked } = useUpdatePhoneNumber()
  return (
    <FormScreen
      title={Strings.editPhoneNumberHeader}
      button={<Button title={Strings.btnUpdateNumber} onPress={onSubmitClicked} />}
    >
      <CustomTextInput
        label={Strings.NewMobileNumber}
        inputType="phone-pad"
        {...countryField(country, setCountry)}
        {...number.field('mobileNumber')}
      />
      <PasswordField
        label={Strings.CurrentPassword}
        isOptional={false}
        autoComplete="current-password"
        {...secret.field('password')}
        onSubmitEditing={onSubmitClicked}
      />
    </FormScreen>
  )
}

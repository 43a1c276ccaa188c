/*
 * Draws the form for a new password: the old password, the new one and its confirmation. The hook
 * holds the typed values and the checks, and this component only binds them to fields. The button
 * and the keyboard's submit key in the last field run the same handler, so both ways meet the same
 * checks.
 */
import { FormScreen } from '#/features/account/FormScreen'
import { PasswordField } from '#/features/auth/PasswordField'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { useChangePassword } from './useChangePassword'

/** Replaces the driver's password, and signs him out. */
export function ChangePassword() {
  // The names passed to `form.field` below must match the keys that the hook gives to `useForm`.
  const { form, onSubmitClicked } = useChangePassword()
  return (
    <FormScreen
      title={Strings.ChangepasswordHeader}
      button={<Button title={Strings.ChangepasswordHeader} onPress={onSubmitClicked} />}
    >
      <PasswordField
        label={Strings.oldPasswordPlaceholder}
        autoComplete="current-password"
        {...form.field('oldPassword')}
      />
      <PasswordField
        label={Strings.NewpasswordPlaceholder}
        autoComplete="new-password"
        {...form.field('newPassword')}
      />
      <PasswordField
        label={Strings.ConfirmpasswordPlaceholder}
        autoComplete="new-password"
        {...form.field('confirmPassword')}
        onSubmitEditing={onSubmitClicked}
      />
    </FormScreen>
  )
}

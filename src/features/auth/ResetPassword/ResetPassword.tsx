/*
 * Lays out the two password fields and the reset button, and leaves values, checks and the request
 * to `useResetPassword`. Submitting the first field moves the focus to the second; submitting the
 * second does the same as pressing the button. Both fields get value and error from the form by
 * name, so a refusal appears at the field it concerns.
 */
import { useRef } from 'react'
import { type TextInput, View } from 'react-native'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { PasswordField } from '#/features/auth/PasswordField'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { useResetPassword } from './useResetPassword'

type Props = StoreProps & { route: { params: RouteParams['ResetPassword'] } }

function ResetPasswordUI({ route }: Props) {
  const { form, onSubmitClicked } = useResetPassword(route.params.model)
  // Filled by `onRef` of the second field. The optional call in the first field's handler does
  // nothing while no input is attached.
  const confirmation = useRef<TextInput>(undefined)
  return (
    <MainContainer header={backHeader(Strings.ResetpasswordHeaderTitle)}>
      <View style={CommonStyle.formStyle}>
        <PasswordField
          label={Strings.Newpassword}
          autoComplete="new-password"
          {...form.field('newPassword')}
          onSubmitEditing={() => confirmation.current?.focus()}
        />
        <PasswordField
          label={Strings.Confirmpassword}
          autoComplete="new-password"
          {...form.field('confirmPassword')}
          onRef={field => {
            confirmation.current = field
          }}
          onSubmitEditing={onSubmitClicked}
        />
        <Button title={Strings.btnReset} onPress={onSubmitClicked} />
      </View>
    </MainContainer>
  )
}

/** A driver who has proved by a code that the phone number is his chooses a password. */
export const ResetPassword = WarpperComponent(ResetPasswordUI)

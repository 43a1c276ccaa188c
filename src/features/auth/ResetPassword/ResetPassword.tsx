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
  const { texts, errors, onTextChanged, onSubmitClicked } = useResetPassword(route.params.model)
  const confirmation = useRef<TextInput>(undefined)
  return (
    <MainContainer header={backHeader(Strings.ResetpasswordHeaderTitle)}>
      <View style={CommonStyle.formStyle}>
        <PasswordField
          label={Strings.Newpassword}
          autoComplete="new-password"
          value={texts.newPassword}
          error={errors.newPassword}
          onChangeText={text => onTextChanged('newPassword', text)}
          onSubmitEditing={() => confirmation.current?.focus()}
        />
        <PasswordField
          label={Strings.Confirmpassword}
          autoComplete="new-password"
          value={texts.confirmPassword}
          error={errors.confirmPassword}
          onRef={field => {
            confirmation.current = field
          }}
          onChangeText={text => onTextChanged('confirmPassword', text)}
          onSubmitEditing={onSubmitClicked}
        />
        <Button title={Strings.btnReset} onPress={onSubmitClicked} />
      </View>
    </MainContainer>
  )
}

/** A driver who has proved his number chooses his password. */
export const ResetPassword = WarpperComponent(ResetPasswordUI)

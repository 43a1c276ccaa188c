import { StyleSheet, Text, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { touchable } from '#/config/look/sizes'
import { PasswordField } from '#/features/auth/PasswordField'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { CommonStyle } from '#/ui/CommonStyle'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { countryField } from '#/ui/inputs/useDialCode'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import { useLoginWithPassword } from './useLoginWithPassword'

function LoginWithPasswordUI(props: StoreProps) {
  const { field, country, passwordFieldEnabled, onLoginClicked, ...actions } = useLoginWithPassword(props)
  return (
    <MainContainer header={backHeader(Strings.EnterMobileTitle)}>
      <View style={CommonStyle.formStyle}>
        <CustomTextInput
          label={Strings.txtMobileNumber}
          inputType="phone-pad"
          autoComplete="username"
          {...field('phone_number')}
          {...countryField(country, actions.onCountrySelected)}
          onChangeText={actions.onPhoneChanged}
          onSubmitEditing={onLoginClicked}
        />
        {passwordFieldEnabled && (
          <PasswordField
            label={Strings.Passwordplaceholder}
            autoComplete="current-password"
            autoFocus
            {...field('password')}
            onSubmitEditing={onLoginClicked}
          />
        )}
        {/* Once it takes the password it is another button: a browser that fills that in lets the driver press at once. */}
        <Button
          key={passwordFieldEnabled ? 'password' : 'number'}
          title={Strings.btnContinue}
          onPress={onLoginClicked}
        />
        {passwordFieldEnabled && !EditionConfig.loginWithOTPOnly && (
          <Clickable style={styles.link} onPress={actions.onForgotPassword}>
            <Text style={styles.linkText}>{Strings.ForgotPasswordTitle.toUpperCase()}</Text>
          </Clickable>
        )}
      </View>
    </MainContainer>
  )
}

/** A registered driver signs in, phone number first. */
export const LoginWithPassword = WarpperComponent(LoginWithPasswordUI)

const styles = StyleSheet.create({
  link: { minHeight: touchable(48), alignItems: 'center', justifyContent: 'center' },
  linkText: textStyle('medium', 16, Colors.SecondaryColor700),
})

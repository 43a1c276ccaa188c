import { StyleSheet, Text, View } from 'react-native'
import { NavigationService } from '#/app/NavigationService'
import { Colors } from '#/config/Colors'
import { EditionConfig } from '#/config/EditionConfig'
import { Fonts } from '#/config/Fonts'
import { Images } from '#/config/Images'
import { SizeScale } from '#/config/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/Button'
import { Clickable } from '#/ui/Clickable'
import { CustomTextInput } from '#/ui/CustomTextInput'
import { MainContainer } from '#/ui/MainContainer'
import { type StoreProps, WarpperComponent } from '#/ui/WarpperComponent'
import { PasswordField } from '../PasswordField'
import { useLoginWithPassword } from './useLoginWithPassword'

function LoginWithPasswordUI(props: StoreProps) {
  const { texts, errors, country, passwordFieldEnabled, onTextChanged, onLoginClicked, ...actions } =
    useLoginWithPassword(props)
  return (
    <MainContainer
      header={{
        title: Strings.EnterMobileTitle,
        light: true,
        left: { image: Images.ic_BackWhiteIcon, onPress: NavigationService.goBack },
      }}
    >
      <View style={styles.form}>
        <CustomTextInput
          label={Strings.txtMobileNumber}
          inputType="phone-pad"
          autoComplete="username"
          value={texts.phone_number}
          error={errors.phone_number}
          hasCountry
          country={country}
          onClickCountry={() =>
            NavigationService.navigate('SelectCountry', { onSelect: actions.onCountrySelected })
          }
          onChangeText={text => onTextChanged('phone_number', text)}
          onSubmitEditing={onLoginClicked}
        />
        {passwordFieldEnabled && (
          <PasswordField
            label={Strings.Passwordplaceholder}
            autoComplete="current-password"
            autoFocus
            value={texts.password}
            error={errors.password}
            onChangeText={text => onTextChanged('password', text)}
            onSubmitEditing={onLoginClicked}
          />
        )}
        <Button title={Strings.btnContinue} onPress={onLoginClicked} />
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
  form: { padding: SizeScale.size24, gap: SizeScale.size24 },
  link: { minHeight: SizeScale.size48, alignItems: 'center', justifyContent: 'center' },
  linkText: {
    color: Colors.SecondaryColor700,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._16px,
  },
})

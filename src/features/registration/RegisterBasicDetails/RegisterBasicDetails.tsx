/*
 * Draws the form of the first registration step and leaves its state, its checks and the requests
 * to `useRegisterBasicDetails`. What is typed lives in `form`, while the area and the operator
 * live in `divisions`, which has a form of its own. The button runs `onSubmitClicked`, which
 * checks the texts first, then the divisions, then the photo, before it asks the server. Some
 * fields depend on the edition or on the company's settings, and the checks read the same edition
 * flags for the address and the password, so a field and its check must change together.
 */
import { StyleSheet, Text, View } from 'react-native'
import { DRIVER_REGISTER_BASIC } from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { SizeScale } from '#/config/look/SizeScale'
import { PasswordField } from '#/features/auth/PasswordField'
import { ProfilePhoto } from '#/features/registration/ProfilePhoto'
import { StepsItem } from '#/features/registration/StepsItem'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { RadioGroup } from '#/ui/choices/RadioGroup'
import { Toggle } from '#/ui/choices/Toggle'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { FormBody, Labelled } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { countryField } from '#/ui/inputs/useDialCode'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { type StoreProps, WarpperComponent } from '#/ui/screen/WarpperComponent'
import { textStyle } from '#/ui/textStyle'
import type { useDivisions } from './useDivisions'
import { useRegisterBasicDetails } from './useRegisterBasicDetails'

/**
 * The parts appear as the lists arrive. Operators are loaded once an area is chosen, or at once if
 * the company has no areas. Choosing another area empties that list, so the switch and the
 * operator field vanish until the new one is there. Switching off only hides the chosen operator:
 * `divisions.operator` is then undefined and no id is sent, but switching on again brings him
 * back.
 */
const DivisionFields = ({ divisions }: { divisions: ReturnType<typeof useDivisions> }) => (
  <>
    {divisions.hasAreas && (
      <ChoiceField
        {...divisions.field('operationalArea')}
        label={Strings.select_operational_area}
        onPress={divisions.selectOperationalArea}
      />
    )}
    {divisions.hasOperators && (
      <View style={[styles.row, styles.middle]}>
        <Text style={styles.switchLabel}>{Strings.select_operator}</Text>
        <Toggle
          label={Strings.select_operator}
          isOn={divisions.isSelectOperator}
          onToggle={() => divisions.setIsSelectOperator(!divisions.isSelectOperator)}
        />
      </View>
    )}
    {divisions.hasOperators && divisions.isSelectOperator && (
      <ChoiceField
        {...divisions.field('operator')}
        label={Strings.select_operator}
        onPress={divisions.selectOperator}
      />
    )}
  </>
)

function RegisterBasicDetailsUI(props: StoreProps) {
  const { form, divisions, photo, gender, setGender, country, ...actions } = useRegisterBasicDetails(props)
  const { company_config } = props.session
  // `isOptional` comes after the spread, so it wins over a value from `form.field`. It only sets a
  // prop of the input. An empty value is refused by `checkTexts`, so a new mandatory field needs a
  // rule there too.
  const mandatory = (name: Parameters<typeof form.field>[0]) => ({ ...form.field(name), isOptional: false })
  // The title is shown and the code is kept. `gender` starts as '', which matches neither 'M' nor
  // 'F', so `find` gives undefined and nothing is selected. No check on submit asks for a choice.
  const genders = [
    { code: 'M', title: Strings.Male },
    { code: 'F', title: Strings.Female },
  ] as const

  // The text fields stand in the order in which `checkTexts` goes through them, so the first fault
  // shown is also the topmost one.
  return (
    <MainContainer header={backHeader(Strings.CreateProfileTitle)}>
      <StepsItem stepNo={DRIVER_REGISTER_BASIC} />
      <FormBody button={<Button title={Strings.btnRegister} onPress={actions.onSubmitClicked} />}>
        <View style={styles.row}>
          <View style={styles.firstName}>
            <CustomTextInput
              {...mandatory('firstName')}
              label={Strings.FirstnamePlaceholder}
              autoComplete="given-name"
            />
          </View>
          <ProfilePhoto uri={photo?.uri} onPress={actions.onPickImage} />
        </View>
        <CustomTextInput
          {...mandatory('lastName')}
          label={Strings.LastnamePlaceholder}
          autoComplete="family-name"
        />
        <CustomTextInput
          {...mandatory('email')}
          label={Strings.Emailplaceholder}
          inputType="email-address"
          autoComplete="email"
        />
        <CustomTextInput
          {...mandatory('mobileNumber')}
          label={Strings.txtMobileNumber}
          inputType="phone-pad"
          autoComplete="tel-national"
          {...countryField(country, actions.keepCountry)}
        />
        <Labelled label={Strings.gender}>
          <RadioGroup
            label={Strings.gender}
            items={genders}
            itemKey="title"
            selected={genders.find(({ code }) => code === gender)}
            onItemSelected={({ code }) => setGender(code)}
          />
        </Labelled>
        <CustomTextInput
          {...form.field('address')}
          label={Strings.HomeAddressplaceholder}
          isOptional={!!EditionConfig.addressOptional}
          autoComplete="street-address"
        />
        {!EditionConfig.loginWithOTPOnly && (
          <PasswordField
            {...mandatory('password')}
            label={Strings.setPasswordPlaceHolder}
            autoComplete="new-password"
          />
        )}
        {company_config?.module_config.referral_enabled === 'Y' && (
          <CustomTextInput
            {...form.field('referralCode')}
            label={Strings.referral_code}
            autoCapitalize="none"
            autoComplete="off"
          />
        )}
        <DivisionFields divisions={divisions} />
      </FormBody>
    </MainContainer>
  )
}

/** The first step of the registration, which makes the driver's account. */
export const RegisterBasicDetails = WarpperComponent(RegisterBasicDetailsUI)

/**
 * In the operator row `middle` follows `row`, so its `alignItems` replaces 'flex-end'.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: SizeScale.size16 },
  middle: { alignItems: 'center' },
  firstName: { flex: 1 },
  switchLabel: { flex: 1, ...textStyle('light', 17) },
})

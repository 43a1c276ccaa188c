/*
 * Draws the form in which a driver edits his profile. The outer component loads the profile and
 * renders the inner one with it, so the fields start from loaded data and not from blanks. The
 * inner component keeps no state itself: values, photo, gender and handlers come from
 * `useEditProfile`. The edition's configuration decides which fields are locked and whether there
 * is a save button.
 */
import { StyleSheet, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { loadProfile, type Profile } from '#/features/account/PersonalInfo/usePersonalInfo'
import { ProfilePhoto } from '#/features/registration/ProfilePhoto'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { RadioGroup } from '#/ui/choices/RadioGroup'
import { FormBody, Labelled } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { useEditProfile } from './useEditProfile'

/**
 * The phone number is not typed here. Its field is read-only, and the icon at its right opens
 * another screen for it; the icon is left out if the edition forbids editing either the number or
 * the whole profile. The e-mail is locked by the loaded profile and not by the text in the form,
 * or the field would lock itself after the first letter typed into it.
 */
function Editor({ profile, onSaved }: { profile: Profile; onSaved?: () => void }) {
  const { form, country, image, gender, ...acts } = useEditProfile(profile, onSaved)
  const { disabledEditProfile, driverImageNonEditable, driverNameNonEditable, editMobileNumber } =
    EditionConfig
  // Both name fields share these props. They are spread after the props from the form, so a locked
  // name stays locked even if the form's props have an `editable` of their own.
  const name = { inputType: 'default', editable: !driverNameNonEditable } as const
  return (
    <FormBody
      button={!disabledEditProfile && <Button title={Strings.btnsave} onPress={acts.onSubmitClicked} />}
    >
      <View style={styles.photo}>
        <ProfilePhoto
          uri={image}
          hasInfoBadge={!!EditionConfig.profilePicToolTipVisible}
          hintDelay={500}
          onPress={driverImageNonEditable ? undefined : acts.onPickImage}
        />
      </View>
      <CustomTextInput {...form.field('firstName')} {...name} label={Strings.FirstnamePlaceholder} />
      <CustomTextInput {...form.field('lastName')} {...name} label={Strings.LastnamePlaceholder} />
      <CustomTextInput
        {...form.field('mobileNumber')}
        label={Strings.txtMobileNumber}
        editable={false}
        hasCountry
        country={country}
        rightIcon={editMobileNumber && !disabledEditProfile ? Images.ic_EditBlackIcon : undefined}
        rightIconLabel={Strings.editPhoneNumberHeader}
        onRightClick={acts.onEditPhoneNumber}
      />
      <CustomTextInput
        {...form.field('email')}
        label={Strings.Emailplaceholder}
        editable={!profile.user.email}
        autoCapitalize="none"
      />
      <CustomTextInput {...form.field('address')} label={Strings.HomeAddressplaceholder} multiline />
      <Labelled label={Strings.gender}>
        <RadioGroup
          label={Strings.gender}
          items={[Strings.Male, Strings.Female]}
          selected={gender}
          disabled={!!gender}
          onItemSelected={acts.onSelectGender}
        />
      </Labelled>
    </FormBody>
  )
}

/** The driver's photo, names, e-mail, address and gender. An e-mail and a gender can be given only once. */
export function EditProfile({ route: { params } }: { route: { params?: RouteParams['EditProfile'] } }) {
  const profile = useLoaded(loadProfile)
  // After a reload the params no longer hold the function, but the form must still close once it is saved.
  const onSaved = params && (() => params.onSaved?.())
  // Without any params `onSaved` is undefined, and the form then stays open after a save. With
  // params it is a function even if the one inside is gone, and that alone makes the form close.
  return (
    <MainContainer header={backHeader(Strings.Editprofile)}>
      <WhenLoaded loaded={profile}>{loaded => <Editor profile={loaded} onSaved={onSaved} />}</WhenLoaded>
    </MainContainer>
  )
}

const styles = StyleSheet.create({ photo: { alignItems: 'center', paddingTop: SizeScale.size12 } })

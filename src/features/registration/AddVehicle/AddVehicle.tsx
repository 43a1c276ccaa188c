/*
 * Shows the registration step for a vehicle: a photo, a brand and a model to choose, and three
 * text fields. Everything that changes or is sent lives in useAddVehicle; the screen only binds
 * its values and actions to the inputs. Brand and model are choice fields, so their text changes
 * only when an entry is picked from a list.
 */
import { StyleSheet } from 'react-native'
import { DRIVER_REGISTER_ADD_VEHICLE } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import { StepsItem } from '#/features/registration/StepsItem'
import { usePhotoHint } from '#/features/registration/usePhotoHint'
import { stepHeader } from '#/features/registration/useStep'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Tooltip } from '#/ui/dialogs/Tooltip'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { FormBody } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { RoundPhoto } from '#/ui/photos/RoundPhoto'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { useAddVehicle } from './useAddVehicle'

function AddVehicleUI() {
  // The form and the photo are read while drawing. The rest of what the hook returns are handlers,
  // gathered in actions.
  const { form, photo, ...actions } = useAddVehicle()
  // The hint's own props are spread onto the Tooltip first, so the text and style given after them
  // take precedence.
  const { tooltip } = usePhotoHint(true)
  // Unlike the step for the bank account, which works out from the edition whether it may be
  // skipped, this one passes a fixed true.
  return (
    <MainContainer header={stepHeader(Strings.AddVehicleHeaderTitle, actions.onSkip, true)}>
      <StepsItem stepNo={DRIVER_REGISTER_ADD_VEHICLE} />
      <FormBody button={<Button title={Strings.AddVehicleHeaderTitle} onPress={actions.onSubmitClicked} />}>
        <Tooltip {...tooltip} text={Strings.vehiclePicToolTipMsg} style={styles.photo}>
          <RoundPhoto
            label={Strings.vehicle_photo}
            uri={photo?.uri}
            placeholder={Images.ic_PlaceholderVehicle}
            onPress={actions.onPickImage}
          />
        </Tooltip>
        <ChoiceField
          {...form.field('vehicleBrand')}
          label={Strings.Brandplaceholder}
          onPress={actions.onVehicleBrandClicked}
        />
        <ChoiceField
          {...form.field('vehicleModel')}
          label={Strings.Modelplaceholder}
          onPress={actions.onVehicleModelClicked}
        />
        <CustomTextInput
          {...form.field('manufacturer')}
          label={Strings.Manufacturerplaceholder}
          autoCapitalize="characters"
          autoComplete="off"
        />
        <CustomTextInput
          {...form.field('numberPlate')}
          label={Strings.Numberplateplaceholder}
          blockSpecialChars
          autoCapitalize="characters"
          autoComplete="off"
        />
        <CustomTextInput {...form.field('color')} label={Strings.Colorplaceholder} autoComplete="off" />
      </FormBody>
    </MainContainer>
  )
}

/** The step in which a newcomer adds the vehicle that he will drive. */
export const AddVehicle = WarpperComponent(AddVehicleUI)

/**
 * In a column React Native stretches children to the full width by default. This keeps the photo
 * at its own width, in the middle.
 */
const styles = StyleSheet.create({ photo: { alignSelf: 'center' } })

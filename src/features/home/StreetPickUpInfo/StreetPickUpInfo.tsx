/*
 * Draws the contact form of a street pickup, while `useStreetPickUpInfo` holds the state and makes
 * the decisions. The button and the submit key of both text fields run the same `form.submit`,
 * which looks at that state to decide whether to refuse, look up or go on.
 */
import type { RouteParams } from '#/core/navigation/RouteParams'
import { StreetForm } from '#/features/home/streetPickup/StreetForm'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { countryField } from '#/ui/inputs/useDialCode'
import { useStreetPickUpInfo } from './useStreetPickUpInfo'

type Props = { route: { params: RouteParams['StreetPickUpInfo'] } }

/**
 * Asks for a passenger from the street: first for his phone number, then for his name if the platform does not know
 * him.
 */
export function StreetPickUpInfo({ route }: Props) {
  // In the phone field `onChangeText` stands after the spread of `form.field('phone')`, so the
  // hook's own handler wins. It must, because it also drops the rider found for the previous
  // number.
  const form = useStreetPickUpInfo(route.params)
  // Until a lookup has succeeded, a press only leads to the next stage of the same form.
  const title = form.isLookedUp ? Strings.Submit : Strings.btnNext
  return (
    <StreetForm title="Contact Details">
      <CustomTextInput
        label={Strings.txtMobileNumber}
        inputType="phone-pad"
        {...countryField(form.country, form.onCountrySelected)}
        {...form.field('phone')}
        onChangeText={form.onChangePhoneNumber}
        onSubmitEditing={form.submit}
      />
      {form.isLookedUp && (
        <CustomTextInput
          label={Strings.NamePlaceholder}
          isOptional={false}
          editable={!form.isKnownRider}
          {...form.field('name')}
          onSubmitEditing={form.submit}
        />
      )}
      <Button title={title} onPress={form.submit} />
    </StreetForm>
  )
}

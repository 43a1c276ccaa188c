/*
 * Draws the company's extra questions, for the driver or for his vehicle, as one input per field.
 * Both exported screens share ExtraFieldsUI and differ only in the subject they pass, from which
 * useExtraFields picks the step and the calls. The inputs hold no answers themselves: each change
 * goes to the hook, which returns the updated fields for the next drawing.
 */
import type { View } from 'react-native'
import { Images } from '#/config/look/Images'
import type { VehicleStepParams } from '#/core/navigation/params/auth'
import { StepsItem } from '#/features/registration/StepsItem'
import { type Subject, stepHeader } from '#/features/registration/useStep'
import type { ExtraFieldEntry } from '#/net/clients/RegistrationRecords'
import { formatDate, getDateFormat } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { ChoiceField } from '#/ui/forms/ChoiceField'
import { FormBody } from '#/ui/forms/FormBody'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { WarpperComponent } from '#/ui/screen/WarpperComponent'
import { FIELD_TYPE, useExtraFields } from './useExtraFields'

/** The labels of the chosen options, in the options' order. */
function displayValueOf({ config_json, field_value }: ExtraFieldEntry): string {
  // Several answers are stored as one text of keys with commas. With options 1, 2 and 3, the value
  // '3,1' gives the titles of 1 and 3, in that order. Keys are compared as text, so the number 3
  // matches '3'. Without loaded options the result is empty, even if there is a value.
  const keys = String(field_value ?? '').split(',')
  const chosen = config_json?.extra_filed_options?.filter(({ key }) => keys.includes(String(key))) ?? []
  return chosen.map(({ title }) => title).join(',')
}

function ExtraField({ field, form }: { field: ExtraFieldEntry; form: ReturnType<typeof useExtraFields> }) {
  const common = {
    label: field.field_title,
    containerRef(view: View | null): void {
      // Notes the view under the field's id, so that verifyFields can bring the first unanswered
      // field into sight.
      form.views.set(field.company_extra_field_id, view)
    },
  }
  // Number() lets the type arrive as a number or as text: '2' and 2 both give a date field.
  switch (Number(field.field_type)) {
    case FIELD_TYPE.text:
      return (
        <CustomTextInput
          {...common}
          value={String(field.field_value ?? '')}
          autoComplete="off"
          onChangeText={text => form.onTextChanged(field, text)}
        />
      )
    case FIELD_TYPE.date:
      return (
        <ChoiceField
          {...common}
          value={formatDate(field.field_value || '', getDateFormat())}
          rightIcon={Images.ic_CalendarBlackIcon}
          onPress={() => form.chooseDate(field)}
        />
      )
    // Both kinds of choice look the same here. The hook tells them apart when it opens the list of
    // options.
    case FIELD_TYPE.multipleChoice:
    case FIELD_TYPE.singleChoice:
      return (
        <ChoiceField {...common} value={displayValueOf(field)} onPress={() => form.chooseOption(field)} />
      )
    default:
      // A field of another type draws nothing.
      return null
  }
}

function ExtraFieldsUI(subject: Subject) {
  const form = useExtraFields(subject)
  return (
    <MainContainer header={stepHeader(Strings.other_details, form.moveOn)}>
      <StepsItem stepNo={form.step} />
      <FormBody button={<Button title={Strings.btndone} onPress={form.verifyFields} />}>
        {form.list.status === 'failed' && <LoadFailed onRetry={form.list.reload} />}
        {form.fields?.map(field => (
          <ExtraField key={field.company_extra_field_id} field={field} form={form} />
        ))}
      </FormBody>
    </MainContainer>
  )
}

export const DriverExtraFields = WarpperComponent(() => <ExtraFieldsUI isForDriver />)

/**
 * The vehicle's id comes from the route's params. If there are none, vehicleId is undefined.
 */
export const VehicleExtraFields = WarpperComponent(({ route }: { route: { params?: VehicleStepParams } }) => (
  <ExtraFieldsUI isForDriver={false} vehicleId={route.params?.vehicleId} />
))

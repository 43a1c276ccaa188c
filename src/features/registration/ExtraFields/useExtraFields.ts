/*
 * Loads the company's extra questions, lays the driver's changes over them and saves the result.
 * The loaded list is never altered: changes are kept as patches by field id and merged anew at
 * each render, so the screen, the check and the save see the same fields. Whether the subject is
 * the driver or a vehicle decides the step, the loading call and the saving call together.
 */
import { useState } from 'react'
import type { View } from 'react-native'
import type { Id } from '#/base/ids'
import { DRIVER_REGISTER_EXTRA_FIELDS, DRIVER_REGISTER_VEHICLE_EXTRA_FIELDS } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import { isUnanswered } from '#/features/registration/missingSteps'
import { type Subject, useListStep } from '#/features/registration/useStep'
import type { ExtraFieldEntry, ExtraFieldOptions } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { revealField } from '#/platform/elements'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useKept } from '#/ui/forms/useKept'
import { pickDate } from '#/ui/inputs/DatePicker'
import type { Load } from '#/ui/screen/useLoaded'

export const FIELD_TYPE = { text: 1, date: 2, multipleChoice: 3, singleChoice: 4 }

/**
 * Adapts a call of registerApi to the loader that useListStep takes, passing on only the list from
 * the reply. The two loaders are made once, outside the hook, so every render hands over the same
 * function.
 */
const loadBy =
  (ask: 'getExtraFields' | 'getVehicleExtraFields'): Load<ExtraFieldEntry[] | undefined> =>
  (onSuccess, onError) =>
    registerApi[ask](reply => onSuccess(reply?.extra_field_list), onError)

/**
 * The member save is the name of a method of registerApi. Thanks to "as const" it keeps its
 * literal type, which registerApi[save] needs.
 */
const ofDriver = {
  step: DRIVER_REGISTER_EXTRA_FIELDS,
  load: loadBy('getExtraFields'),
  save: 'saveExtraFields',
} as const

const ofVehicle = {
  step: DRIVER_REGISTER_VEHICLE_EXTRA_FIELDS,
  load: loadBy('getVehicleExtraFields'),
  save: 'saveVehicleExtraFields',
} as const

/**
 * Picks what is sent for a field, so loaded options and titles stay out. A date goes out twice, as
 * field_value and as expiry_date; for other types expiry_date is empty.
 */
const recordOf = ({ company_extra_field_id, field_type, field_value }: ExtraFieldEntry) => ({
  company_extra_field_id,
  field_type,
  field_value,
  expiry_date: Number(field_type) === FIELD_TYPE.date ? field_value : '',
})

/** The company's own questions about the driver or his vehicle, with his answers. */
export function useExtraFields(subject: Subject) {
  const { step, load, save } = subject.isForDriver ? ofDriver : ofVehicle
  const { list, moveOn, ownerId, type } = useListStep(step, subject, load)
  const [changes, setChanges] = useKept<Record<Id, Partial<ExtraFieldEntry>>>('changes', {})
  // One map for the life of the screen. It is changed in place, since noting a view need not cause
  // a new render.
  const [views] = useState(() => new Map<Id, View | null>())
  // The patch is spread last and so wins over the loaded value. Until the list has loaded, this is
  // undefined and not an empty list.
  const fields = list.data?.map(field => ({ ...field, ...changes[field.company_extra_field_id] }))

  // Merges into the earlier patch instead of replacing it: options that were fetched for a field
  // survive when its answer is set later. Only the id is read from the given field, so a handler
  // that holds an older copy of it still works.
  const change = ({ company_extra_field_id: id }: ExtraFieldEntry, members: Partial<ExtraFieldEntry>) =>
    setChanges(before => ({ ...before, [id]: { ...before[id], ...members } }))

  const gotoSelectOption = (field: ExtraFieldEntry, options: ExtraFieldOptions | undefined) =>
    NavigationService.navigate('MultiSelectList', {
      single: Number(field.field_type) === FIELD_TYPE.singleChoice,
      title: field.title,
      list: options?.extra_filed_options?.map(({ title, key }) => ({ label: title, value: key })),
      value: String(field.field_value ?? ''),
      onSelect: ({ value }) => change(field, { field_value: value }),
    })

  return {
    step,
    list,
    fields,
    views,
    moveOn,
    onTextChanged: (field: ExtraFieldEntry, field_value: string) => change(field, { field_value }),

    chooseDate: (field: ExtraFieldEntry) =>
      pickDate({
        title: field.field_title,
        date: Number(field.field_value) ? new Date(Number(field.field_value) * 1000) : undefined,
        onConfirm: date => change(field, { field_value: Math.round(date.getTime() / 1000) }),
      }),

    chooseOption(field: ExtraFieldEntry): void {
      // Options that came with the field, or were fetched earlier, open at once. Otherwise they
      // are fetched and stored in the field's patch, which also lets the screen show the titles of
      // the chosen keys.
      if (field.config_json?.extra_filed_options) gotoSelectOption(field, field.config_json)
      else
        registerApi.getExtraFieldOptions(field.company_extra_field_id, config_json => {
          change(field, { config_json })
          gotoSelectOption(field, config_json)
        })
    },

    verifyFields() {
      // If the list has not loaded, nobody knows whether it is empty, so it is loaded again.
      if (!fields) return list.reload()
      // Takes the first unanswered field in the list's order, so the driver is led to one field at
      // a time.
      const missing = fields.find(isUnanswered)
      if (missing) {
        revealField(views.get(missing.company_extra_field_id))
        return showErrorToast(`${missing.field_title} is mandatory`)
      }
      const type_id = subject.isForDriver ? String(ownerId) : ownerId
      // Sends all fields, not just the changed ones, as a single JSON text. An empty list has
      // nothing missing and is sent as '[]'.
      registerApi[save]({ type_id, type, fields: JSON.stringify(fields.map(recordOf)) }, moveOn)
    },
  }
}

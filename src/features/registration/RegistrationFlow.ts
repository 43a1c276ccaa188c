import { Alert } from 'react-native'
import {
  DRIVER_REGISTER_ADD_VEHICLE,
  DRIVER_REGISTER_BANK_DETAILS,
  DRIVER_REGISTER_DRIVER_DOCUMENTS,
  DRIVER_REGISTER_EXTRA_FIELDS,
  DRIVER_REGISTER_VEHICLE_DOCUMENTS,
  DRIVER_REGISTER_VEHICLE_EXTRA_FIELDS,
} from '#/config/codes/Constants'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { VehicleStepParams } from '#/core/navigation/params/auth'
import { setSessionField, store } from '#/core/store/store'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

/** The steps after the first, in their order, each with the flag by which the company switches it on. */
const laterSteps = [
  { code: DRIVER_REGISTER_BANK_DETAILS, screen: 'AddBankAccount', flag: 'bank_details_enabled' },
  {
    code: DRIVER_REGISTER_DRIVER_DOCUMENTS,
    screen: 'UploadDocumentsDriver',
    flag: 'driver_documents_enabled',
  },
  { code: DRIVER_REGISTER_EXTRA_FIELDS, screen: 'DriverExtraFields', flag: 'driver_extra_fields_enabled' },
  { code: DRIVER_REGISTER_ADD_VEHICLE, screen: 'AddVehicle', flag: 'vehicle_registration_enabled' },
  {
    code: DRIVER_REGISTER_VEHICLE_DOCUMENTS,
    screen: 'UploadDocumentsVehicle',
    flag: 'vehicle_documents_enabled',
  },
  {
    code: DRIVER_REGISTER_VEHICLE_EXTRA_FIELDS,
    screen: 'VehicleExtraFields',
    flag: 'vehicle_extra_fields_enabled',
  },
] as const

/** The steps after this one that the company and the edition want. */
export function stepsAfter(step: number | string) {
  const flags = store.getState().session.company_config?.signup_config
  return laterSteps.filter(
    ({ code, flag }) =>
      code > Number(step) &&
      flags?.[flag] === 'Y' &&
      (code !== DRIVER_REGISTER_BANK_DETAILS || EditionConfig.requiredBankDetailWhileRegister),
  )
}

function showRegisterCompleteDialog(
  title = Strings.register,
  message = Strings.register_msg,
  onOk?: () => void,
): void {
  AlertDialog.show({
    title: Strings.formatString(title, EditionConfig.appDisplayName),
    message: Strings.formatString(message, EditionConfig.appDisplayName),
    positiveButton: {
      title: Strings.btnOkay,
      onPress() {
        onOk?.()
        AlertDialog.hide()
      },
    },
  })
}

export type LaterStep = (typeof laterSteps)[number]['screen']

/** Leads from step to step, and notes in the session at which step an unfinished registration goes on. */
export const RegistrationFlow = {
  showRegisterCompleteDialog,

  hasNextScreen: (step: number | string): boolean => stepsAfter(step).length > 0,

  /**
   * Notes the step after this one as the place where an unfinished registration goes on. Gives that step with its
   * parameters.
   */
  noteNextScreen(step: number | string, given?: VehicleStepParams) {
    const { missing, params: known } = store.getState().session.registrationData ?? {}
    const params = given ?? (known as VehicleStepParams | undefined)
    const next = stepsAfter(step).find(({ screen }) => !missing || missing[screen])
    const record = next && { screen: next.screen, ...(params && { params }), ...(missing && { missing }) }
    store.dispatch(setSessionField('registrationData', record ?? {}))
    return record
  },

  /** Replaces this step by the next one. If there is none, it ends the registration and returns false. */
  navigateToNextScreen(step: number | string, given?: VehicleStepParams): boolean {
    const next = RegistrationFlow.noteNextScreen(step, given)
    if (next) {
      NavigationService.replace(next.screen, next.params)
      return true
    }
    NavigationService.goBack()
    showRegisterCompleteDialog()
    return false
  },

  /** Asks before the driver leaves. The step stays noted, so he can go on another day. */
  handleBackButton(): void {
    const quit = () => {
      NavigationService.goBack()
      showRegisterCompleteDialog(Strings.Contactus, Strings.register_back_msg)
    }
    Alert.alert('', Strings.register_back_confirm_msg, [
      { text: Strings.yes, onPress: quit },
      { text: Strings.btnCANCEL, style: 'cancel' },
    ])
  },
}

import type { Id } from '#/base/ids'
import { DRIVER_REGISTER_BASIC, OWNER_DRIVER, OWNER_VEHICLE, type OwnerType } from '#/config/codes/Constants'
import { isOn } from '#/config/codes/isOn'
import { setSessionField, store } from '#/core/store/store'
import { mergeDocuments } from '#/features/account/Documents/wantedDocuments'
import { myProfileApis } from '#/features/account/myProfileApis'
import type { ExtraFieldEntry } from '#/net/clients/RegistrationRecords'
import { registerApi } from '#/net/clients/registerApi'
import { orNothing } from '#/net/request/answerOf'
import { type LaterStep, stepsAfter } from './RegistrationFlow'

const isEmpty = ({ field_value }: ExtraFieldEntry) => !String(field_value || '').trim()

export const isUnanswered = (field: ExtraFieldEntry) => isOn(field.is_mandatory) && isEmpty(field)

async function missingDocuments(type: OwnerType, owner: Id | undefined): Promise<Id[] | undefined> {
  const [types, stored] = await Promise.all([
    registerApi.findDocumentTypes(type),
    owner === undefined ? [] : orNothing(myProfileApis.findDocuments(owner)),
  ])
  const missing = mergeDocuments(types, stored ?? []).filter(({ document_path }) => !document_path)
  return missing.length > 0 ? missing.map(({ document_type_id }) => document_type_id) : undefined
}

async function missingAnswers(type: OwnerType): Promise<[] | undefined> {
  const fields = (await registerApi.findExtraFields(type))?.extra_field_list ?? []
  // If no question is answered, the newcomer may not have seen them yet. So he sees them, even if he may leave them all
  // empty.
  return fields.some(isUnanswered) || (fields.length > 0 && fields.every(isEmpty)) ? [] : undefined
}

type Newcomer = { id: Id; vehicleId?: Id }

/**
 * Asks the server whether it has what a step collects. Returns nothing if so; otherwise the types of the documents that
 * are missing, or an empty list for a step without documents.
 */
const missingOf: Record<LaterStep, (newcomer: Newcomer) => Promise<Id[] | undefined>> = {
  AddBankAccount: async ({ id }) =>
    (await orNothing(registerApi.findAccount(id)))?.account_number ? undefined : [],
  UploadDocumentsDriver: ({ id }) => missingDocuments(OWNER_DRIVER, id),
  DriverExtraFields: () => missingAnswers(OWNER_DRIVER),
  AddVehicle: async ({ vehicleId }) => (vehicleId === undefined ? [] : undefined),
  UploadDocumentsVehicle: ({ vehicleId }) => missingDocuments(OWNER_VEHICLE, vehicleId),
  VehicleExtraFields: () => missingAnswers(OWNER_VEHICLE),
}

/**
 * Finds out which steps are still missing for a newcomer who has begun his registration, or gone on with it, on another
 * phone. From now on his registration has only these steps. Gives them.
 */
export async function noteMissingSteps(id: Id): Promise<Partial<Record<string, Id[]>>> {
  const vehicleId = (await orNothing(registerApi.findVehicle(id)))?.vehicle_id || undefined
  const steps = await Promise.all(
    stepsAfter(DRIVER_REGISTER_BASIC).map(async ({ screen }) => [
      screen,
      await missingOf[screen]({ id, vehicleId }),
    ]),
  )
  const missing = Object.fromEntries(steps.filter(([, types]) => types))
  const { registrationData } = store.getState().session
  store.dispatch(
    setSessionField('registrationData', {
      ...registrationData,
      missing,
      ...(vehicleId && { params: { vehicleId } }),
    }),
  )
  return missing
}

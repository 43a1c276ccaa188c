/*
 * Describes the requests by which a new driver registers: account, token, bank account, extra
 * fields, documents and vehicle. Each request is a row of plain settings that `operation` turns
 * into a call with callbacks, or `promised` into one with a promise. Rows are built by spreading
 * shared ones, so a later field replaces an earlier one. The token goes into the session store,
 * not to the caller. Where a row has `findOut`, a lost reply is settled by a second request, such
 * as reading the stored account or the vehicle now assigned to the driver.
 */
import { type Id, isId } from '#/base/ids'
import { OWNER_DRIVER, OWNER_VEHICLE, type OwnerType } from '#/config/codes/Constants'
import type { UserRecord } from '#/core/records/driver'
import { setSessionField, store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byAsking, byReading } from '#/net/request/findOut'
import {
  AROUND,
  data,
  everything,
  messageAndCode,
  nothing,
  operation,
  params,
  path,
  promised,
} from '#/net/request/operation'
import { assignedVehicle } from './DriverProfileApi'
import { companyId, holds, withoutPassword } from './fields'
import type {
  BankAccount,
  DocumentType,
  ExtraFieldEntry,
  ExtraFieldOptions,
  NewDriver,
  NewVehicle,
  OperationalArea,
  StoredAccount,
  VehicleBrand,
  VehicleModel,
} from './RegistrationRecords'

const auth = { baseUrl: ApiEndpoints.BASE_URL_AUTH, failure: messageAndCode } as const
/**
 * For the calls that come before the session has a token: the check for an existing user, the
 * registration and the request for the token itself. `checkedPassword` spreads `auth` instead and
 * so does not switch the token off.
 */
const withoutToken = { ...auth, tokenRequired: false } as const

/** What the driver sees of a request is the same for all steps that fill in a form and send it. */
const step = {
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  failure: nothing,
  toast: 'code',
  toastLast: true,
  spinner: AROUND,
} as const

/**
 * Stays a row and not a finished operation, because `findExtraFields` still has to replace its
 * toast and spinner.
 */
const extraFields = (type: OwnerType) =>
  ({
    ...step,
    method: 'get',
    endPoint: ApiEndpoints.API_COMPANY_EXTRA_FIELDS,
    // `companyId()` runs when the request is sent. Read once while the module loads, it would stay
    // fixed at the value of that moment.
    send: () => ({ company_id: companyId(), type }),
    answer: data<{ extra_field_list: ExtraFieldEntry[] }>,
  }) as const

const documents = (type: OwnerType) =>
  ({
    ...step,
    method: 'get',
    endPoint: ApiEndpoints.API_COMPANY_DOCUMENTS,
    send: () => ({ company_id: companyId(), document_types: type }),
    // A missing reply or a missing list becomes an empty array, so callers can go through the
    // result without a check.
    answer: (reply?: { document_list?: DocumentType[] }) => reply?.document_list ?? [],
  }) as const

/** For a caller that sends several of these requests at once, and shows the spinner and a failure itself. */
const inOneGo = { toast: undefined, spinner: [] } as const

/** `type_id` is the id of the driver or the vehicle. */
type Owner = { type_id: Id; type: OwnerType }

/**
 * Serves drivers and vehicles alike, under two names in `registerApi`. The caller must send the
 * `type` that fits `type_id`, since nothing here sets it.
 */
const saveExtraFields = operation({
  ...step,
  endPoint: ApiEndpoints.API_USER_EXTRA_FIELDS,
  send: params<Owner & { /** JSON text. */ fields: string }>,
  answer: data<unknown>,
})

/**
 * Shared as a row because the spinner differs: `saveDriverDocuments` hides it only on failure, so
 * it stays after a success, while `saveVehicleDocuments` keeps the setting from `step`.
 */
const documentsToSave = {
  ...step,
  endPoint: ApiEndpoints.API_USER_DOCUMENTS,
  send: params<Owner & { /** JSON text. */ documents: string }>,
  answer: data<unknown>,
} as const

/** The driver's bank account, or an empty record if he has none. */
export const storedAccount = {
  method: 'get',
  endPoint: ApiEndpoints.API_DRIVER_SAVE_BANK_DETAILS,
  baseUrl: ApiEndpoints.BASE_URL_DRIVER,
  send: path,
  // Gives `saveBankDetails` a record to compare with the sent account even when nothing is stored
  // yet.
  answer: (stored?: StoredAccount): StoredAccount => stored ?? {},
} as const

/** Fails if this is not the driver's password. */
export const checkedPassword = {
  ...auth,
  endPoint: ApiEndpoints.API_CHECK_PASSWORD_FOR_UPDATE_NUMBER,
  send: params<{ user_id: Id; password: string }>,
  answer: data<unknown>,
} as const

/**
 * Kept as a row because `generateToken` needs it twice: for the request itself and for finding out
 * what became of a lost reply.
 */
const token = {
  ...withoutToken,
  endPoint: ApiEndpoints.API_AUTH_GENERATE_TOKEN,
  send: params<{ user_id: Id }>,
  // Joins type and token with a space: `Bearer` and `abc` are stored as `Bearer abc`. Returns
  // nothing, so callers must take the token from the session.
  answer: ({ token_detail }: { token_detail: { type: string; token: string } }) => {
    store.dispatch(setSessionField('token', `${token_detail.type} ${token_detail.token}`))
  },
} as const

/** The steps by which a new driver joins. */
export const registerApi = {
  /** Succeeds if no other user has this phone number or e-mail address. */
  checkUserApi: operation({
    ...withoutToken,
    endPoint: ApiEndpoints.API_AUTH_VERIFY_USER,
    send: params<{
      phone_number: string
      email?: string
      dial_code: string
      user_type: string
      company_uuid?: string
    }>,
    answer: data<unknown>,
  }),

  getOperationalArea: operation({
    method: 'get',
    endPoint: ApiEndpoints.API_AUTH_GET_OPERATIONAL_AREA,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<{ company_id: Id }>,
    // Callers get the bare list here, whereas `getOperators` hands on the reply with its `users`
    // field.
    answer: ({ list }: { list: OperationalArea[] }) => list,
    failure: messageAndCode,
  }),

  getOperators: operation({
    method: 'get',
    endPoint: ApiEndpoints.API_AUTH_GET_OPERATORS,
    baseUrl: ApiEndpoints.BASE_URL_AUTH,
    // The company is an argument here, while the form steps read it through `companyId()`.
    send: (company: Id) => ({ company_id: company, user_type: 4 }),
    answer: data<{ users: UserRecord[] }>,
    failure: everything,
  }),

  registerDriver: operation({
    ...withoutToken,
    endPoint: ApiEndpoints.API_AUTH_REGISTER_DRIVER,
    send: params<NewDriver>,
    answer: ({ user }: { user: UserRecord }) => withoutPassword(user),
  }),

  /** Puts the token into the session before it calls back, so that the callback's own calls carry it. */
  generateToken: operation({ ...token, findOut: byAsking(token, params) }),

  getDriverDetails: promised({
    method: 'get',
    endPoint: ApiEndpoints.API_DRIVER_DETAILS,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: path,
    answer: data<UserRecord>,
  }),

  saveBankDetails: operation({
    endPoint: ApiEndpoints.API_DRIVER_SAVE_BANK_DETAILS,
    baseUrl: ApiEndpoints.BASE_URL_DRIVER,
    send: params<BankAccount>,
    answer: data<unknown>,
    failure: messageAndCode,
    findOut: byReading(
      storedAccount,
      ({ user_id = '' }) => user_id,
      (stored, { user_id: _, user_type: __, ...account }) => holds(stored, account),
    ),
  }),

  getExtraFields: operation(extraFields(OWNER_DRIVER)),

  getExtraFieldOptions: operation({
    ...step,
    method: 'get',
    endPoint: ApiEndpoints.API_COMPANY_EXTRA_FIELD_OPTIONS,
    send: (fieldId: Id) => ({ company_id: companyId(), extra_field_id: fieldId }),
    answer: data<ExtraFieldOptions>,
  }),

  saveExtraFields,

  getDriverDocuments: operation(documents(OWNER_DRIVER)),

  saveDriverDocuments: operation({ ...documentsToSave, spinner: ['shown', 'hidden on failure'] }),

  getVehicleBrands: operation({
    ...step,
    method: 'get',
    endPoint: ApiEndpoints.API_VEHICLE_BRANDS,
    baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
    // `path` is called here directly, because the id comes from `companyId()` and not from the
    // caller, who passes no argument.
    send: () => path(companyId()),
    answer: ({ vehicle_brand_list }: { vehicle_brand_list: VehicleBrand[] }) => vehicle_brand_list,
    spinner: ['shown'],
  }),

  getVehicleModels: operation({
    ...step,
    method: 'get',
    endPoint: ApiEndpoints.API_VEHICLE_MODELS,
    baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
    send: () => path(companyId()),
    // This request leaves the spinner alone and the one for brands only shows it, so neither takes
    // it away again. That is left to the caller.
    answer: ({ vehicle_model_list }: { vehicle_model_list: VehicleModel[] }) => vehicle_model_list,
    spinner: [],
  }),

  addVehicle: operation({
    ...step,
    endPoint: ApiEndpoints.API_ADD_VEHICLE,
    baseUrl: ApiEndpoints.BASE_URL_VEHICLE,
    send: params<NewVehicle>,
    answer: data<{ id: Id }>,
    findOut: byReading(
      assignedVehicle,
      ({ driver_id = '' }) => driver_id,
      vehicle => isId(vehicle?.vehicle_id) && { id: vehicle.vehicle_id },
    ),
  }),

  getVehicleExtraFields: operation(extraFields(OWNER_VEHICLE)),
  saveVehicleExtraFields: saveExtraFields,
  getVehicleDocuments: operation(documents(OWNER_VEHICLE)),
  saveVehicleDocuments: operation(documentsToSave),

  checkPassword: operation(checkedPassword),

  findAccount: promised(storedAccount),
  findVehicle: promised(assignedVehicle),
  // `inOneGo` must be spread last, or the toast and spinner from `step` would win. The final `()`
  // sends the request at once, so the caller gets the promise and not a function.
  findDocumentTypes: (type: OwnerType) => promised({ ...documents(type), ...inOneGo })(),
  // Resolves with an object that holds `extra_field_list`, unlike `findDocumentTypes`, which
  // resolves with the array itself.
  findExtraFields: (type: OwnerType) => promised({ ...extraFields(type), ...inOneGo })(),
}

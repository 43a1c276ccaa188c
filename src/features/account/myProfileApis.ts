import type { Id } from '#/base/ids'
import type { OwnerType } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import type { BankAccount } from '#/net/clients/RegistrationRecords'
import { storedAccount } from '#/net/clients/registerApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { awaited, data, operation, params, path, promised } from '#/net/request/operation'

export type StoredDocument = {
  document_id: Id
  document_type_id: Id
  document_path?: string
  /** 1 approved, 2 rejected, any other pending. */
  document_status?: Numeric
}

const account = {
  ...awaited,
  toast: 'code',
  endPoint: ApiEndpoints.API_DRIVER_SAVE_BANK_DETAILS,
  baseUrl: ApiEndpoints.BASE_URL_DRIVER,
} as const

/** After a success the spinner stays up for the caller's next call. */
const documents = {
  ...account,
  endPoint: ApiEndpoints.API_USER_DOCUMENTS,
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  spinner: ['shown', 'hidden on failure'],
} as const

const storedDocuments = {
  method: 'get',
  endPoint: ApiEndpoints.API_USER_DOCUMENTS,
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  send: path,
  answer: (reply?: { documents?: StoredDocument[] }) => reply?.documents ?? [],
} as const

/** The driver's bank account and documents, as the server has them. */
export const myProfileApis = {
  getBankDetails: operation({ ...account, ...storedAccount }),
  /** The same for the moment before a save. An earlier save may still be under way, and this waits for its end. */
  getBankDetailsToSave: operation({ ...account, ...storedAccount, isBeforeChange: true }),

  saveBankDetails: operation({
    ...account,
    method: 'put',
    send: params<Omit<BankAccount, 'user_id' | 'user_type'> & { _path: Id }>,
    answer: data<unknown>,
  }),

  getDriverDocuments: operation({ ...documents, ...storedDocuments }),
  /** The same documents as a promise, without spinner or toast. */
  findDocuments: promised(storedDocuments),

  saveDriverDocuments: operation({
    ...documents,
    method: 'put',
    send: params<{ type_id: Id; type: OwnerType /** JSON text. */; documents: string }>,
    answer: data<unknown>,
  }),
}

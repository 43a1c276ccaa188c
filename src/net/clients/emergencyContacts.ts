import type { Id } from '#/base/ids'
import { setSessionField, store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { nothing, operation, params } from '#/net/request/operation'
import { onceOnline } from '#/platform/reachability'

export type EmergencyContact = {
  user_contact_id: Id
  user_contact_name?: string
  /** With its "+". */
  user_contact_dial_code?: string
  user_contact_phone_number?: string
}

/** A part of an operation's row, for the people who are told of the driver's SOS. */
export const contactList = {
  method: 'get',
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  endPoint: ApiEndpoints.API_GET_CONTACTS,
  send: params<{ _path?: Id }>,
  answer(reply?: { contact_list?: EmergencyContact[] }) {
    const contacts = reply?.contact_list ?? []
    store.dispatch(setSessionField('hasContacts', contacts.length > 0))
    return contacts
  },
} as const

const findContacts = operation({ ...contactList, failure: nothing })

/**
 * Finds out whether the driver has emergency contacts, if the phone does not know yet. Call it before he needs them,
 * because an alarm does not wait for the answer.
 */
export function lookForContacts(): () => void {
  const { hasContacts, user } = store.getState().session
  return onceOnline(() => hasContacts === undefined && findContacts({ _path: user?.id }))
}

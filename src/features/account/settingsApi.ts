/*
 * Describes each server call as a record for `operation`, built by spreading shared defaults and
 * then overriding single options; later keys win, so an override must stand after the spread. The
 * password change and both contact changes also carry a `findOut`, which settles whether the
 * change took effect. For contacts it reads the list again: a removal counts as done once the id
 * is gone, an addition once an entry with the same dial code and number is there.
 */
import { type Id, isSameId } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { contactList as contactsRow } from '#/net/clients/emergencyContacts'
import { holds } from '#/net/clients/fields'
import { checkedPassword } from '#/net/clients/registerApi'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byAsking, byReading } from '#/net/request/findOut'
import { AROUND, data, messageAndCode, nothing, operation, params } from '#/net/request/operation'

/**
 * Either field can be absent, so a reader has to cope with a reason that lacks its title or
 * description.
 */
export type IssueReason = { issue_title?: string; issue_description?: string }

/** With `cms_type` 1 the content is an HTML document, with any other the address of one. */
export type ContentPage = { cms_type?: Numeric; page_content?: string }

/**
 * No `method` is set here, so calls that read or delete name their own. `as const` keeps values
 * such as 'code' as literal types instead of plain strings.
 */
const setting = {
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  answer: data<unknown>,
  failure: messageAndCode,
  toast: 'code',
  spinner: AROUND,
} as const

/**
 * Reading, adding and deleting share this endpoint and differ by method and by what they send.
 */
const contacts = { ...setting, endPoint: ApiEndpoints.API_GET_CONTACTS } as const

/**
 * Serves as the screen's own read and as the read behind `findOut` of both contact changes, so an
 * edit here affects all three.
 */
const contactList = { ...contacts, ...contactsRow } as const

/**
 * Password, help, emergency contacts and the company's pages. Each call shows the spinner, and tells the driver why it
 * failed.
 */
export const settingsApi = {
  changePasswordApi: operation({
    ...setting,
    baseUrl: ApiEndpoints.BASE_URL_AUTH,
    endPoint: ApiEndpoints.API_CHANGE_PASSWORD,
    send: params<{ user_id?: Id; new_password: string; old_password: string }>,
    findOut: byAsking(checkedPassword, ({ user_id = '', new_password }) => ({
      user_id,
      password: new_password,
    })),
    refusesRepeats: true,
  }),

  getIssueListApi: operation({
    ...setting,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_ISSUES_REASONS,
    send: params<{ company_id: Id; user_type: 1; service_type: number }>,
    // Copied, so that a reply without the list counts as a failure.
    answer: ({ reasons_list }: { reasons_list: IssueReason[] }) => [...reasons_list],
  }),

  submitIssueApi: operation({
    ...setting,
    endPoint: ApiEndpoints.SUBMIT_ISSUE,
    send: params<{ user_id?: Id; user_type: 'D'; trip_id?: Id; title: string; description: string }>,
  }),

  getEmergencyContactsApi: operation(contactList),

  deleteEmergencyContactsApi: operation({
    ...contacts,
    method: 'delete',
    send: params<{ user_id?: Id; emergency_contact_id: Id }>,
    findOut: byReading(
      contactList,
      ({ user_id }) => ({ _path: user_id }),
      (list, { emergency_contact_id }) =>
        !list.some(({ user_contact_id }) => isSameId(user_contact_id, emergency_contact_id)),
    ),
    refusesRepeats: true,
  }),

  addEmergencyContactsApi: operation({
    ...contacts,
    send: params<{ user_id?: Id; contact_name: string; phone_number: string; dial_code: string }>,
    findOut: byReading(
      contactList,
      ({ user_id }) => ({ _path: user_id }),
      (list, { dial_code, phone_number }) =>
        list.some(contact =>
          holds(contact, { user_contact_dial_code: dial_code, user_contact_phone_number: phone_number }),
        ),
    ),
  }),

  getCMSPage: operation({
    ...setting,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_CMS_PAGE,
    send: params<{ company_id: Id; page_name: string }>,
    // A missing page becomes an empty record and not a failure, unlike the list of reasons above,
    // where copying a missing list throws.
    answer: (page?: ContentPage) => page ?? {},
    failure: nothing,
    toastLast: true,
  }),
}

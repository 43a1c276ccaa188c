import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { AROUND, data, messageAndCode, nothing, operation, params } from '#/net/request/operation'

export type IssueReason = { issue_title?: string; issue_description?: string }

export type EmergencyContact = {
  user_contact_id: Id
  user_contact_name?: string
  /** With its "+". */
  user_contact_dial_code?: string
  user_contact_phone_number?: string
}

/** With `cms_type` 1 the content is an HTML document, with any other the address of one. */
export type ContentPage = { cms_type?: Numeric; page_content?: string }

const setting = {
  baseUrl: ApiEndpoints.BASE_URL_BASE,
  answer: data<unknown>,
  failure: messageAndCode,
  toast: 'code',
  spinner: AROUND,
} as const

const contacts = { ...setting, endPoint: ApiEndpoints.API_GET_CONTACTS } as const

/** Password, help, emergency contacts and the company's pages. Each call shows the spinner, and why it failed. */
export const settingsApi = {
  changePasswordApi: operation({
    ...setting,
    baseUrl: ApiEndpoints.BASE_URL_AUTH,
    endPoint: ApiEndpoints.API_CHANGE_PASSWORD,
    send: params<{ user_id?: Id; new_password: string; old_password: string }>,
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

  getEmergencyContactsApi: operation({
    ...contacts,
    method: 'get',
    send: params<{ _path?: Id }>,
    answer: (reply?: { contact_list?: EmergencyContact[] }) => reply?.contact_list ?? [],
  }),

  deleteEmergencyContactsApi: operation({
    ...contacts,
    method: 'delete',
    send: params<{ user_id?: Id; emergency_contact_id: Id }>,
  }),

  addEmergencyContactsApi: operation({
    ...contacts,
    send: params<{ user_id?: Id; contact_name: string; phone_number: string; dial_code: string }>,
  }),

  getCMSPage: operation({
    ...setting,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_CMS_PAGE,
    send: params<{ company_id: Id; page_name: string }>,
    answer: (page?: ContentPage) => page ?? {},
    failure: nothing,
    toastLast: true,
  }),
}

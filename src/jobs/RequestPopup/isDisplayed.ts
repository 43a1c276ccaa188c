import type { Flag } from '#/config/company/CompanyConfig'

/** Whether the company lets its drivers see a detail of a request before they take it. */
export const isDisplayed = (flag: Flag | '' | undefined): boolean => !!flag && flag !== 'N'

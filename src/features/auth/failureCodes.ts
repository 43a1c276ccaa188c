/** Number and password, or number and code, do not belong together. */
export const INVALID_CREDENTIALS = 1004

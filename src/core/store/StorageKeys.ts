// Nothing here uses this. Others may know it by this name, so keep it, but do not build on it.

/** Names of some session keys. */
export const StorageKeys = {
  KEY_USER: 'user',
  USER: 'user',
  IS_LOGGED_IN: 'is_logged_in',
  KEY_TOKEN: 'token',
  KEY_COMPANY: 'company',
  KEY_COMPANY_CONFIG: 'company_config',
  KEY_LOCATION: 'current_location',
  KEY_SET_DESTINATION: 'set_destination',
} as const

import { vi } from 'vitest'

/**
 * For tests: the setting for a layout from right to left is on, as this page reads it. The real one would turn the pages
 * of all other tests. `vi.restoreAllMocks` ends it.
 */
export const chooseRightToLeft = () =>
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(key => (key === 'layout-force-rtl' ? 'on' : null))

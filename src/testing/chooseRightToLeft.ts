import { vi } from 'vitest'

/**
 * For tests: lets this page read that the layout runs from right to left. Storing the real setting would also change
 * the pages of all other tests. `vi.restoreAllMocks` ends it.
 */
export const chooseRightToLeft = () =>
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(key => (key === 'layout-force-rtl' ? 'on' : null))

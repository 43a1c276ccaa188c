import { vi } from 'vitest'

/** For tests: takes the phone's network away, or gives it back. `vi.restoreAllMocks` ends it. */
export function setOnline(online: boolean): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(online)
  window.dispatchEvent(new Event(online ? 'online' : 'offline'))
}

import { vi } from 'vitest'

/** For tests: the phone loses its network, or has it back. `vi.restoreAllMocks` ends it. */
export function setOnline(online: boolean): void {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(online)
  window.dispatchEvent(new Event(online ? 'online' : 'offline'))
}

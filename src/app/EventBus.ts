/**
 * The methods have empty bodies: a posted notice reaches nobody, and no callback is kept.
 */
type Listener = (data: never) => void

/** In-process notices by text key. */
export const EventBus = {
  post(_key: string, _data: unknown): void {},
  listen(_key: string, _owner: string, _callback: Listener): void {},
  removeEventFromKey(_key: string, _owner: string): void {},
  removeAllEvent(): void {},
}

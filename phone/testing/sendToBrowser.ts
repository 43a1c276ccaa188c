import { cdp } from 'vitest/browser'

type Protocol = { send(method: string, parameters: object): Promise<void> }

/** For tests: has the browser do what only its own protocol can ask for, such as a finger or a keyboard that composes. */
export const sendToBrowser = (method: string, parameters: object): Promise<void> =>
  (cdp() as unknown as Protocol).send(method, parameters)

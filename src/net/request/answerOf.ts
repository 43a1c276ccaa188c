import type { OnApiError } from './judge'

/** The request was sent, but no answer came. The server may have acted on it all the same. */
export class NoAnswer extends Error {}

/**
 * Makes a promise of a call with callbacks. If the server refuses, it rejects with the server's message, and if the
 * reply is lost, with `NoAnswer`.
 */
export const answerOf = <Data>(ask: (onSuccess: (data: Data) => void, onError: OnApiError) => unknown) =>
  new Promise<Data>((resolve, reject) =>
    // Only a refusal has a code. Without a connection nothing is sent, and the message is empty.
    ask(resolve, (message, errorCode) =>
      reject(message && errorCode === undefined ? new NoAnswer(message) : message),
    ),
  )

/** Whether the failure is a refusal by the server itself. */
export const isRefusal = (failure: unknown): boolean => typeof failure === 'string' && failure !== ''

/** Resolves with `undefined` if the server refuses. Still rejects if no answer came, because that proves nothing. */
export const orNothing = <Data>(answer: Promise<Data>): Promise<Data | undefined> =>
  answer.catch(failure => (isRefusal(failure) ? undefined : Promise.reject(failure)))

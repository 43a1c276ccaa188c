import type { OnApiError } from './judge'

/** The request was sent and nobody has answered, so it may have been acted on all the same. */
export class NoAnswer extends Error {}

/** Gives what a call answers. A refusal rejects with the server's message, and a lost reply with `NoAnswer`. */
export const answerOf = <Data>(ask: (onSuccess: (data: Data) => void, onError: OnApiError) => unknown) =>
  new Promise<Data>((resolve, reject) =>
    // Only a refusal has a code. Without a connection nothing is sent, and there is no message either.
    ask(resolve, (message, errorCode) =>
      reject(message && errorCode === undefined ? new NoAnswer(message) : message),
    ),
  )

/** Whether the server has answered, and said no. */
export const isRefusal = (failure: unknown): boolean => typeof failure === 'string' && failure !== ''

/** Gives nothing for a refusal. Rejects when nobody has answered, which says nothing. */
export const orNothing = <Data>(answer: Promise<Data>): Promise<Data | undefined> =>
  answer.catch(failure => (isRefusal(failure) ? undefined : Promise.reject(failure)))

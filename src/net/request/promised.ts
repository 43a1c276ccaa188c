import { messageOnly, operation, type Row } from './operation'

/**
 * Makes a function of a row that returns a promise instead of taking callbacks. A failure rejects it with the message;
 * when the session ends meanwhile it stays pending.
 */
export function promised<Given extends unknown[], Data, Result>(
  row: Omit<Row<Given, Data, Result, [message: string]>, 'failure'>,
) {
  const ask = operation({ ...row, failure: messageOnly })
  return (...given: Given) =>
    new Promise<Result>((resolve, reject) => {
      ask(...given, resolve, reject)
    })
}

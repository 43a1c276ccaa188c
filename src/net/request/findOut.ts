import { codeOnly, type FindOut, operation, type Row } from './operation'

/** The part of an operation's row that is needed to ask one question. */
type Question<Asked, Data, Result> = Pick<
  Row<[Asked], Data, Result, []>,
  'method' | 'endPoint' | 'baseUrl' | 'send' | 'answer'
>

/** Asks in the background: the driver sees no failure. A failure has a code only if the server itself has refused. */
const askQuietly = <Asked, Data, Result>({
  method,
  endPoint,
  baseUrl,
  send,
  answer,
}: Question<Asked, Data, Result>) =>
  operation({ method, endPoint, baseUrl, send, answer, failure: codeOnly, isFresh: true })

/**
 * For a row's `findOut`: reads a record from the server. `find` looks there for the result of the request whose reply
 * was lost.
 */
export function byReading<Given extends unknown[], Asked, Data, Read, Result>(
  row: Question<Asked, Data, Read>,
  question: (...given: Given) => Asked,
  find: (read: Read, ...given: Given) => Result | false | undefined,
): FindOut<Given, Result> {
  const ask = askQuietly(row)
  return (given, onDone, onNotDone, onNoAnswer) => {
    const judge = (read: Read) => {
      const result = find(read, ...given)
      if (result) onDone(result)
      else onNotDone()
    }
    ask(question(...given), judge, onNoAnswer)
  }
}

/**
 * For a row's `findOut`: makes another call, which must do no harm. If the server accepts it, what the driver wanted
 * has been done: by the lost request, or by this call if it is the same request again.
 */
export function byAsking<Given extends unknown[], Asked, Data, Result>(
  row: Question<Asked, Data, Result>,
  question: (...given: Given) => Asked,
): FindOut<Given, Result> {
  const ask = askQuietly(row)
  return (given, onDone, onNotDone, onNoAnswer) =>
    ask(question(...given), onDone, code => (code === undefined ? onNoAnswer() : onNotDone()))
}

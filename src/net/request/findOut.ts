import { codeOnly, type FindOut, operation, type Row } from './operation'

/** A row that only asks one thing, and leaves the rest to its user. */
type Question<Asked, Data, Result> = Pick<
  Row<[Asked], Data, Result, []>,
  'method' | 'endPoint' | 'baseUrl' | 'send' | 'answer'
>

/** Asks without a word to the driver. A failure with a code is one by the server's word. */
const askQuietly = <Asked, Data, Result>({
  method,
  endPoint,
  baseUrl,
  send,
  answer,
}: Question<Asked, Data, Result>) => operation({ method, endPoint, baseUrl, send, answer, failure: codeOnly })

/** For `findOut`: reads a record, in which `find` looks for what the request was to bring about. */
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

/** For `findOut`: makes a call that does no harm, and that the server refuses unless the request has gone through. */
export function byAsking<Given extends unknown[], Asked, Data, Result>(
  row: Question<Asked, Data, Result>,
  question: (...given: Given) => Asked,
): FindOut<Given, Result> {
  const ask = askQuietly(row)
  return (given, onDone, onNotDone, onNoAnswer) =>
    ask(question(...given), onDone, code => (code === undefined ? onNoAnswer() : onNotDone()))
}

/** How a database says that it is lost: at once, after a while, or not at all. */
export type Loss = 'fails' | 'fails late' | 'hangs'

/**
 * Takes the databases from a page and from all frames in it, as an iPhone may do in a sleep. A new frame has them. This runs
 * in the page, so it uses nothing from outside.
 */
export function loseDatabases(loss: Loss): void {
  const error = new DOMException('Connection to Indexed Database server lost', 'UnknownError')
  const delay = loss === 'fails late' ? 500 : 0

  type Asked = { error: unknown; onerror?(): void; onabort?(): void }
  const ask = () => {
    const asked: Asked = { error }
    if (loss !== 'hangs') setTimeout(() => (asked.onerror ?? asked.onabort)?.(), delay)
    return asked
  }
  const entries = { get: ask, getAll: ask, put: ask, delete: ask }
  const begin = () => {
    if (loss === 'fails') throw error
    return Object.assign(ask(), { objectStore: () => entries, commit() {} })
  }

  const frames = [...document.querySelectorAll('iframe')].map(frame => frame.contentWindow)
  for (const scope of [window, ...frames] as (Window & typeof globalThis)[]) {
    Object.assign(scope.IDBFactory.prototype, { open: loss === 'fails' ? begin : ask })
    Object.assign(scope.IDBDatabase.prototype, { transaction: begin })
    const { postMessage } = scope.Worker.prototype
    scope.Worker.prototype.postMessage = function (this: Worker, message, ...others: never[]) {
      // The page has other workers, which go on.
      if (!Object(message).statements) return postMessage.call(this, message, ...others)
      const answer = new MessageEvent('message', { data: { number: message.number, error } })
      if (loss !== 'hangs') setTimeout(() => this.dispatchEvent(answer), delay)
    }
  }
}

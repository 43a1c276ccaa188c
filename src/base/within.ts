/** Milliseconds that a driver does not notice. Use it as the limit if the work can also go on without the answer. */
export const A_MOMENT = 1000

/** The promise's value, or `undefined` if the promise rejects or takes longer than these milliseconds. */
export const within = <Value>(
  milliseconds: number,
  promise: Promise<Value> | undefined,
): Promise<Value | undefined> =>
  new Promise(resolve => {
    const limit = setTimeout(resolve, milliseconds)
    const settle = (value?: Value) => {
      clearTimeout(limit)
      resolve(value)
    }
    Promise.resolve(promise).then(settle, () => settle())
  })

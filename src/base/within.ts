/** Milliseconds that a driver does not notice. A job is not held up for longer by what it can do without. */
export const A_MOMENT = 1000

/** What a promise gives within these milliseconds; nothing when it rejects or takes longer. */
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

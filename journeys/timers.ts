/** Runs in a page or a worker. Timers of exactly these milliseconds take so many times as long. */
export function changeTimers({ waits, times }: { waits: number[]; times: number }): void {
  const { setTimeout } = globalThis
  Object.assign(globalThis, {
    setTimeout: (then: () => void, delay = 0, ...rest: unknown[]) =>
      setTimeout(then, waits.includes(delay) ? delay * times : delay, ...rest),
  })
}

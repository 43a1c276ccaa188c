/** Runs in the page. Timers of exactly these milliseconds take so many times as long. */
export function changeTimers({ waits, times }: { waits: number[]; times: number }): void {
  const { setTimeout } = window
  Object.assign(window, {
    setTimeout: (then: () => void, delay = 0, ...rest: unknown[]) =>
      setTimeout(then, waits.includes(delay) ? delay * times : delay, ...rest),
  })
}

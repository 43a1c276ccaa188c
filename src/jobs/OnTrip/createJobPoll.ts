const PERIOD = 30_000

/** Asks after a job now and then while the live link, which would tell of its end, is down. */
export function createJobPoll(ask: () => void) {
  let timer: ReturnType<typeof setInterval> | undefined

  function stop(): void {
    clearInterval(timer)
    timer = undefined
  }

  return {
    start(): void {
      timer ??= setInterval(ask, PERIOD)
    },

    stop,

    /** The link is up. What it has not delivered until now is asked for, also after a restart that broke no link. */
    end(): void {
      stop()
      ask()
    },
  }
}

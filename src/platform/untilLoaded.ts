const PAUSE = 2000

/** Loads what the application cannot do without: where there is no connection it waits for one. */
export async function untilLoaded<Loaded>(
  load: () => Promise<Loaded>,
  signal?: AbortSignal,
): Promise<Loaded> {
  for (;;) {
    signal?.throwIfAborted()
    try {
      return await load()
    } catch {
      await new Promise(resolve => setTimeout(resolve, PAUSE))
    }
  }
}

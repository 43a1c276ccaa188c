const PAUSE = 2000

/**
 * Loads something that the application cannot do without. If it fails, as without a connection, it tries again until it
 * succeeds.
 */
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

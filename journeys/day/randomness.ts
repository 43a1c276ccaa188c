/** Random numbers that are the same for the same seed on every machine. */
export type Randomness = ReturnType<typeof randomnessOf>

/** Mulberry32, a small generator that is good enough for this. */
export function randomnessOf(seed: number) {
  let state = seed
  function next(): number {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  /** A whole number from 0 up to `end`, without `end` itself. */
  const below = (end: number) => Math.floor(next() * end)

  function pick<Item>(items: readonly Item[]): Item {
    const item = items[below(items.length)]
    if (item === undefined) throw new Error('There is nothing to pick from')
    return item
  }

  function shuffled<Item>(items: readonly Item[]): Item[] {
    const rest = [...items]
    return items.map(() => rest.splice(below(rest.length), 1)[0] as Item)
  }
  return { below, pick, shuffled }
}

// Stands in for what the oldest browsers lack that the application serves: iOS 16.4 and Chrome 116. The page and the
// service worker load this before all else. The workers of the database and the map need none of it.

/** What this module needs of a page. A service worker has none of it. */
type Page = {
  Element: { prototype: object }
  getComputedStyle(element: unknown): { visibility: string }
}

const page = globalThis as unknown as Partial<Page>

/** Gives an object those members that it lacks. A newer browser keeps its own. */
function lend(owner: object | undefined, members: object): void {
  if (!owner) return
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(members)))
    if (!(name in owner)) Object.defineProperty(owner, name, { ...member, enumerable: false })
}

lend(AbortSignal, {
  any(signals: Iterable<AbortSignal>): AbortSignal {
    const joined = new AbortController()
    for (const signal of signals) {
      const follow = () => joined.abort(signal.reason)
      if (signal.aborted) follow()
      else signal.addEventListener('abort', follow, { signal: joined.signal })
    }
    return joined.signal
  },
})

lend(page.Element?.prototype, {
  checkVisibility(
    this: { getClientRects(): ArrayLike<unknown> },
    options?: { checkVisibilityCSS?: boolean },
  ) {
    if (this.getClientRects().length === 0) return false
    return !options?.checkVisibilityCSS || page.getComputedStyle?.(this).visibility === 'visible'
  },
})

lend(URL, {
  canParse(address: string, base?: string): boolean {
    try {
      return !!new URL(address, base)
    } catch {
      return false
    }
  },
})

lend(URLSearchParams.prototype, {
  get size() {
    return [...(this as unknown as URLSearchParams)].length
  },
})

lend(Response, {
  json: (content: unknown) =>
    new Response(JSON.stringify(content), { headers: { 'Content-Type': 'application/json' } }),
})

// These browsers know the direction of a language under the method's earlier name.
lend(Intl.Locale.prototype, {
  getTextInfo(this: { textInfo?: object }) {
    return this.textInfo ?? {}
  },
})

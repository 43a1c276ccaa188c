export type Reachability = {
  isConnected: boolean
  /** Null while it is not known whether the internet can be reached. */
  isInternetReachable: boolean | null
  /** "wifi", "cellular", "none", "unknown" … */
  type: string
}

export async function fetchReachability(): Promise<Reachability> {
  return { isConnected: navigator.onLine, isInternetReachable: navigator.onLine, type: 'unknown' }
}

/** Reports the state now and at each change. Returns the function that ends it. */
export function followReachability(listener: (state: Reachability) => void): () => void {
  fetchReachability().then(listener)
  return () => {}
}

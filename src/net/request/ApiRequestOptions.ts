/**
 * A call's parameters. Two are instructions and are not sent as such: `_path` goes behind the path, each of several
 * values as a segment of its own; `company_uuid` is the company key of this call.
 */
export type ApiParams = Record<string, unknown>

export type ApiRequestOptions = {
  /** The path under the base address. */
  endPoint: string
  params?: ApiParams | FormData
  /** "post" when absent. */
  method?: 'post' | 'get' | 'put' | 'patch' | 'delete'
  /** The service's own address. It counts in the "local" environment, and with `forceLive`. */
  baseUrl: string
  forceLive?: boolean
  headers?: Record<string, string>
  /** Milliseconds; 60000 when absent or 0. */
  timeout?: number
  /** Without a session token nothing is sent and the session ends. */
  tokenRequired?: boolean
}

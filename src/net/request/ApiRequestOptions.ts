import type { Id } from '#/base/ids'

/**
 * A call's parameters. Two are instructions and are not sent as such: `_path`, an id or `PathIds`, goes behind the path;
 * `company_uuid` is the company key of this call.
 */
export type ApiParams = Record<string, unknown>

/** Several ids behind a path, each a segment of its own. A plain list will not do: one from outside could pass for it. */
export class PathIds {
  readonly ids: readonly unknown[]

  constructor(...ids: (Id | undefined)[]) {
    this.ids = ids
  }
}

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
  /** The driver's work does not hang on it. Whatever the server answers ends no session, and opens no screen. */
  isAside?: boolean
}

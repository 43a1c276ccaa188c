import type { Id } from '#/base/ids'

/**
 * A call's parameters. Two of them are not sent as parameters: `_path`, an id or `PathIds`, is added to the path, and
 * `company_uuid` replaces the company key for this call.
 */
export type ApiParams = Record<string, unknown>

/**
 * Several ids to add to a path, each as a segment of its own. This is a class, because a plain list could also come
 * from outside, where a single id is expected.
 */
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
  /** The service's own address. Used only in the "local" environment and with `forceLive`. */
  baseUrl: string
  forceLive?: boolean
  headers?: Record<string, string>
  /** Milliseconds; 60000 when absent or 0. */
  timeout?: number
  /**
   * Milliseconds after which the caller is told that no answer came, though the call stays open for its whole time-out. See
   * `outlast`.
   */
  patience?: number
  /**
   * If true, and there is no session token, nothing is sent and the session ends. If false, the server answers this
   * call without a token.
   */
  tokenRequired?: boolean
  /** The driver's work does not depend on this call. No reply to it ends the session or opens a screen. */
  isAside?: boolean
}

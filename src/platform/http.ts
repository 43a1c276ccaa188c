import { readJson } from '#/base/readJson'
import { isSidelined } from './pageLock'

/** Like `fetch`, but rejects if this page has handed its work to another one. */
export async function fetchUnlessSidelined(address: string, request: RequestInit): Promise<Response> {
  if (isSidelined()) throw new Error('Another page has taken over')
  return fetch(address, request)
}

/** Bytes. When a page closes, the browser still finishes its `keepalive` requests, but only up to 64 KiB in all. */
const MOST_AT_CLOSING = 60_000

/** Whether the browser still sends this report if the page closes meanwhile. */
export const outlivesPage = (report: Blob): boolean => report.size < MOST_AT_CLOSING

/**
 * Posts a report that should arrive even if the page closes. Rejects if no reply comes; its status and text are ignored.
 */
export async function postReport(address: string, body: string | Blob, isZipped = false): Promise<void> {
  const keepalive = outlivesPage(new Blob([body]))
  const headers = isZipped ? { 'Content-Encoding': 'gzip' } : undefined
  const reply = await fetchUnlessSidelined(address, { method: 'POST', body, headers, keepalive })
  // Read the reply to its end. Until then the browser may count the request as running, and it allows only a few like it.
  reply.text().catch(() => {})
}

type HttpRequest = {
  method: string
  headers: Record<string, string>
  /** An object is sent as JSON, a text unchanged. */
  body?: object | string
  /** Milliseconds until the request is given up. */
  timeout: number
  /** Cancels the request. */
  signal: AbortSignal
}

export type HttpReply = { outcome: 'reply'; status: number; text: string }

export type HttpResult =
  HttpReply | { outcome: 'timeout' | 'noReply'; message: string } | { outcome: 'cancelled' }

function withBody({ headers, body }: HttpRequest): Pick<RequestInit, 'headers' | 'body'> {
  // For a form the browser sets the content type itself, because only it knows the boundary between the fields.
  if (!body || typeof body === 'string' || body instanceof FormData) return { headers, body }
  return { headers: { 'Content-Type': 'application/json', ...headers }, body: JSON.stringify(body) }
}

/** Sends one request and tells how it ended. Never rejects. */
export async function sendRequest(address: string, request: HttpRequest): Promise<HttpResult> {
  const { method, timeout, signal } = request
  // A page that has handed its work to another one sends nothing more, and must not act on a reply.
  const isAbandoned = () => signal.aborted || isSidelined()
  if (isAbandoned()) return { outcome: 'cancelled' }
  const late = new AbortController()
  const timer = setTimeout(() => late.abort(), timeout)
  try {
    const reply = await fetch(address, {
      method: method.toUpperCase(),
      ...withBody(request),
      cache: 'no-store',
      signal: AbortSignal.any([signal, late.signal]),
    })
    const text = await reply.text()
    return isAbandoned() ? { outcome: 'cancelled' } : { outcome: 'reply', status: reply.status, text }
  } catch (error) {
    if (isAbandoned()) return { outcome: 'cancelled' }
    if (late.signal.aborted) return { outcome: 'timeout', message: `No reply within ${timeout} ms` }
    return { outcome: 'noReply', message: String(error) }
  } finally {
    clearTimeout(timer)
  }
}

/** Asks a service other than the platform's server, so without the platform's headers. Rejects if no reply comes. */
export async function askService(
  address: string,
  body?: object | string,
  headers: Record<string, string> = {},
) {
  const method = body === undefined ? 'get' : 'post'
  const { signal } = new AbortController()
  const result = await sendRequest(address, { method, headers, body, timeout: 60_000, signal })
  if (result.outcome !== 'reply') throw new Error('The service does not answer')
  const { status, text } = result
  return {
    status,
    text,
    isOk: status >= 200 && status < 300,
    json: <Data>(): Partial<Data> => readJson<Partial<Data> | undefined>(text) ?? {},
  }
}

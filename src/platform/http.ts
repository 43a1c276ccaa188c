import { readJson } from '#/base/readJson'
import { isSidelined } from './pageLock'

/** The browser's `fetch`, which rejects in a page that has handed its work to another one. */
export async function fetchUnlessSidelined(address: string, request: RequestInit): Promise<Response> {
  if (isSidelined()) throw new Error('Another page has taken over')
  return fetch(address, request)
}

/** Bytes. Of a page that closes the browser finishes requests of 64 KiB in all. */
const MOST_AT_CLOSING = 60_000

/** Posts what should arrive even if the page closes. Rejects when no reply comes; what it says is of no interest. */
export async function postReport(address: string, body: string | Blob): Promise<void> {
  const keepalive = new Blob([body]).size < MOST_AT_CLOSING
  const reply = await fetchUnlessSidelined(address, { method: 'POST', body, keepalive })
  // Until it has been read the browser may count the request as running, and soon refuse all others of the kind.
  reply.text().catch(() => {})
}

type HttpRequest = {
  method: string
  headers: Record<string, string>
  /** A record is sent as JSON, a text as it stands. */
  body?: object | string
  /** Milliseconds until the request is given up. */
  timeout: number
  /** Abandons the request. */
  signal: AbortSignal
}

export type HttpReply = { outcome: 'reply'; status: number; text: string }

export type HttpResult =
  HttpReply | { outcome: 'timeout' | 'noReply'; message: string } | { outcome: 'cancelled' }

function withBody({ headers, body }: HttpRequest): Pick<RequestInit, 'headers' | 'body'> {
  // Of a form the browser names the type itself, as only it knows the line that parts the fields.
  if (!body || typeof body === 'string' || body instanceof FormData) return { headers, body }
  return { headers: { 'Content-Type': 'application/json', ...headers }, body: JSON.stringify(body) }
}

/** Sends one request and tells how it ended. Never rejects. */
export async function sendRequest(address: string, request: HttpRequest): Promise<HttpResult> {
  const { method, timeout, signal } = request
  // A page that has handed its work to another one neither asks nor acts on an answer.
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

/** Asks a service that is not the platform, without the platform's headers. Rejects when no reply comes. */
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

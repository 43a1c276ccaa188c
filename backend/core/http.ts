import type { IncomingMessage, ServerResponse } from 'node:http'

/** A request as the routes see it. */
export type ApiRequest = {
  method: string
  path: string
  /**
   * The parameters of the address, of the body and of the route's path. If a name comes more than once, the path wins
   * over the body, and the body over the address.
   */
  params: Record<string, unknown>
  headers: IncomingMessage['headers']
  body: unknown
  /** The body as it came. */
  bytes?: Buffer
}

/** With `headers` the body is sent as it is, without them as JSON. */
export type Reply = { status: number; body: unknown; headers?: Record<string, string> }

export const plain = (body: unknown): Reply => ({ status: 200, body })

/** The platform's reply to a call that has succeeded. */
export const success = (data?: unknown): Reply => plain({ status: 1, data })

/** The platform's reply to a call that it refuses. */
export const refusal = (message: string, error_code?: number): Reply =>
  plain({ status: 0, message, error_code })

/** The code of a refusal that only means that there is nothing of that kind. */
export const NOTHING_FOUND = 4001

/** The reply to a call that the application should not make in this way. */
export const problem = (status: number, message: string): Reply => ({
  status,
  body: { status: 0, message },
})

/** A page, a picture or another file. */
export const file = (type: string, body: string | Uint8Array, headers?: Reply['headers']): Reply => ({
  status: 200,
  body,
  headers: { 'Content-Type': type.startsWith('text/') ? `${type}; charset=utf-8` : type, ...headers },
})

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** Escapes a text so that it can be put into a page. */
export const asHtml = (text: string): string => text.replace(/[&<>"]/g, sign => entities[sign] ?? sign)

/** The parameters by name. A name that ends in "[]" gathers a list. */
export function readParams(search: URLSearchParams): Record<string, unknown> {
  const names = [...new Set(search.keys())]
  return Object.fromEntries(
    names.map(name =>
      name.endsWith('[]') ? [name.slice(0, -2), search.getAll(name)] : [name, search.get(name)],
    ),
  )
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

function parse(bytes: Buffer, type = ''): unknown {
  if (type.includes('json')) return parseJson(bytes.toString())
  if (type.includes('x-www-form-urlencoded')) return readParams(new URLSearchParams(bytes.toString()))
  return /^(image|multipart)\/|octet-stream|pdf/.test(type) ? `${bytes.length} bytes` : bytes.toString()
}

export async function readBody(request: IncomingMessage): Promise<{ bytes: Buffer; body: unknown }> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  const bytes = Buffer.concat(chunks)
  return { bytes, body: parse(bytes, request.headers['content-type']) }
}

export function send(response: ServerResponse, { status, body, headers }: Reply): void {
  response.writeHead(status, {
    'Cache-Control': 'no-store',
    ...(headers ?? { 'Content-Type': 'application/json' }),
  })
  response.end(headers ? body : JSON.stringify(body ?? null))
}

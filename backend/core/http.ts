import type { IncomingMessage, ServerResponse } from 'node:http'

/** A request as the routes see it. */
export type ApiRequest = {
  method: string
  path: string
  /** The parameters of the address and, over them, those of the body and the pieces that the route names. */
  params: Record<string, unknown>
  headers: IncomingMessage['headers']
  body: unknown
}

export type Reply = { status: number; body: unknown }

export const plain = (body: unknown): Reply => ({ status: 200, body })

/** The platform's envelope around the data of a call that went well. */
export const success = (data?: unknown): Reply => plain({ status: 1, data })

/** The platform's envelope around a refusal. */
export const refusal = (message: string, error_code?: number): Reply =>
  plain({ status: 0, message, error_code })

/** The answer to a call that should not have been made so. */
export const problem = (status: number, message: string): Reply => ({
  status,
  body: { status: 0, message },
})

/** Parameters by name; "name[]" gathers a list. */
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

export async function readBody(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  const text = Buffer.concat(chunks).toString()
  const type = request.headers['content-type'] ?? ''
  if (type.includes('json')) return parseJson(text)
  if (type.includes('x-www-form-urlencoded')) return readParams(new URLSearchParams(text))
  return text
}

export function send(response: ServerResponse, { status, body }: Reply): void {
  response.writeHead(status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' })
  response.end(JSON.stringify(body ?? null))
}

import { vi } from 'vitest'

type Answer = { status?: number; body?: unknown }

/** Reads a body that is JSON. Error reports are sent as a form, and stay as they are. */
const readBody = (body: RequestInit['body']) =>
  typeof body === 'string' && /^[[{]/.test(body) ? JSON.parse(body) : body

const { fetch: send } = window

// A call that is still open when its test ends gets no answer. Its failure would show in the next test.
window.fetch = (address, init) =>
  String(address).includes('/api/') ? new Promise(() => {}) : send(address, init)

/** For tests: answers each call with the same reply, and records all requests. */
export function stubServer({ status = 200, body = { status: 1 } }: Answer = {}) {
  const text = typeof body === 'string' ? body : JSON.stringify(body)
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(text, { status }))
  return {
    get requests() {
      return fetch.mock.calls.map(([address, init]) => ({
        url: new URL(String(address), location.origin),
        method: init?.method,
        headers: { ...init?.headers } as Record<string, string>,
        body: readBody(init?.body),
      }))
    },
  }
}

/** For tests: a server that does not answer, so that each request is given up in the end. */
export const keepSilent = () =>
  vi.spyOn(window, 'fetch').mockImplementation(
    (_address, init) =>
      new Promise((_, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new DOMException('', 'AbortError')))
      }),
  )

import { vi } from 'vitest'
import { stubServer } from './stubServer'

type Answer = object | undefined | (() => Answer | Promise<Answer>)

export const refused = (error_code: number, message = 'Refused') => ({ error_code, message })

/** An answer that is lost on its way to the phone. */
export const lost = () => Promise.reject(new TypeError('Failed to fetch'))

/**
 * For tests: answers each call by the first entry whose key is part of its path. The entry is the reply's data or a
 * refusal, or a function. It runs when the call comes, and returns one of these or a promise of one. A `Response` is
 * sent as it is, for services other than the platform.
 */
export function answerByPath(answers: Record<string, Answer>) {
  const server = stubServer()
  vi.mocked(window.fetch).mockImplementation(async address => {
    const key = Object.keys(answers).find(part => String(address).includes(part))
    if (!key) return new Response('', { status: 500 })
    let answer = answers[key]
    while (typeof answer === 'function') answer = await answer()
    if (answer instanceof Response) return answer
    const body = answer && 'error_code' in answer ? { status: 0, ...answer } : { status: 1, data: answer }
    return new Response(JSON.stringify(body))
  })
  const callsOf = (path: string) => server.requests.filter(({ url }) => url.pathname.includes(path))
  return {
    /** The bodies of all calls to this path so far. */
    sent: (path: string) => callsOf(path).map(({ body }) => body),
    /** The parameters in the address of all calls to this path so far. */
    asked: (path: string) => callsOf(path).map(({ url }) => Object.fromEntries(url.searchParams)),
  }
}

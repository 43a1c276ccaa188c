import { vi } from 'vitest'
import { stubServer } from './stubServer'

type Answer = object | undefined | (() => Answer | Promise<Answer>)

export const refused = (error_code: number, message = 'Refused') => ({ error_code, message })

/** An answer that never reaches the phone. */
export const lost = () => Promise.reject(new TypeError('Failed to fetch'))

/**
 * For tests: answers each call with the data, or the refusal, of the first entry whose key its path contains. An
 * answer may be worked out when the call comes, and take its time. A `Response` goes as it is, as that of a foreign server.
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
    /** The bodies sent to a path so far. */
    sent: (path: string) => callsOf(path).map(({ body }) => body),
    /** What was asked of a path so far. */
    asked: (path: string) => callsOf(path).map(({ url }) => Object.fromEntries(url.searchParams)),
  }
}

import { vi } from 'vitest'

class ReadReply {
  status: number
  text: () => Promise<string>
  constructor(body: string, { status = 200 }: ResponseInit = {}) {
    this.status = status
    this.text = async () => body
  }
}

/**
 * For tests with a fake clock: makes the text of a reply available at once. The browser would take real time for it,
 * which the fake clock does not move.
 */
export const readRepliesAtOnce = () => vi.stubGlobal('Response', ReadReply)

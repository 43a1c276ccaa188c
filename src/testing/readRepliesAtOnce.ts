import { vi } from 'vitest'

class ReadReply {
  status: number
  text: () => Promise<string>
  constructor(body: string, { status = 200 }: ResponseInit = {}) {
    this.status = status
    this.text = async () => body
  }
}

/** For tests with a fake clock: the browser reads a reply's text in a time of its own, which that clock does not move. */
export const readRepliesAtOnce = () => vi.stubGlobal('Response', ReadReply)

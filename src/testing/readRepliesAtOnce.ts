import { vi } from 'vitest'

class ReadReply extends Response {
  constructor(
    private readonly content?: BodyInit | null,
    init?: ResponseInit,
  ) {
    super(content, init)
  }

  override async text(): Promise<string> {
    return typeof this.content === 'string' ? this.content : super.text()
  }
}

/**
 * For tests with a fake clock: makes the text of a reply available at once. The browser would take real time for it,
 * which the fake clock does not move.
 */
export const readRepliesAtOnce = () => vi.stubGlobal('Response', ReadReply)

/** One thing that the application or the platform has sent, or that somebody has done at the desk. */
export type LogEntry = {
  id: number
  /** Milliseconds since 1970. */
  time: number
  kind: 'request' | 'link' | 'log' | 'report' | 'message' | 'desk'
  title: string
  /** Shown in red. */
  failed: boolean
  details: unknown
}

type Follower = (entry: LogEntry) => void

const MOST_KEPT = 1000

/** Everything that happened in a world, in order. Its followers are told of each new and each changed entry. */
export class WorldLog {
  readonly entries: LogEntry[] = []
  private readonly followers = new Set<Follower>()
  private lastId = 0

  add(kind: LogEntry['kind'], title: string, details: unknown, failed = false): LogEntry {
    const entry = { id: ++this.lastId, time: Date.now(), kind, title, failed, details }
    this.entries.push(entry)
    if (this.entries.length > MOST_KEPT) this.entries.shift()
    this.tell(entry)
    return entry
  }

  change(entry: LogEntry, change: Partial<Omit<LogEntry, 'id'>>): void {
    Object.assign(entry, change)
    this.tell(entry)
  }

  follow(follower: Follower): () => void {
    this.followers.add(follower)
    return () => this.followers.delete(follower)
  }

  private tell(entry: LogEntry): void {
    for (const follower of this.followers) follower(entry)
  }
}

export interface ArchiveRecord {
  key: string
  value: unknown
}

/** A record to write, or the key of one to delete. */
export type ArchiveChange = ArchiveRecord | Pick<ArchiveRecord, 'key'>

/** Records under text keys. */
export interface ArchiveKvStore {
  get(key: string): Promise<unknown>
  put(key: string, value: unknown): Promise<void>
  del(key: string): Promise<void>
  /** In key order. */
  listPrefix(prefix: string): Promise<ArchiveRecord[]>
  deletePrefix(prefix: string): Promise<void>
  /** All of the changes or none. */
  change(changes: readonly ArchiveChange[]): Promise<void>
  /** The messages under the prefix from this time on; some older ones may be among them. */
  listSince(prefix: string, conversationLocalId: string, createdAt: string): Promise<ArchiveRecord[]>
}

/** Stands in for the database where there is none; forgets everything with the page. */
export class MemoryKvStore implements ArchiveKvStore {
  private readonly records = new Map<string, unknown>()

  async get(key: string): Promise<unknown> {
    return this.records.get(key)
  }

  async put(key: string, value: unknown): Promise<void> {
    this.records.set(key, value)
  }

  async del(key: string): Promise<void> {
    this.records.delete(key)
  }

  async listPrefix(prefix: string): Promise<ArchiveRecord[]> {
    const keys = [...this.records.keys()].filter((key) => key.startsWith(prefix)).sort()
    return keys.map((key) => ({ key, value: this.records.get(key) }))
  }

  async deletePrefix(prefix: string): Promise<void> {
    for (const key of this.records.keys()) if (key.startsWith(prefix)) this.records.delete(key)
  }

  async change(changes: readonly ArchiveChange[]): Promise<void> {
    for (const each of changes) {
      if ('value' in each) this.records.set(each.key, each.value)
      else this.records.delete(each.key)
    }
  }

  listSince(prefix: string): Promise<ArchiveRecord[]> {
    return this.listPrefix(prefix)
  }
}

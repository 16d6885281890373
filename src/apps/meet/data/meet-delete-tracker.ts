/** Lines that the user is deleting: no answer that was under way brings them back. */
export class MeetDeleteTracker {
  sessionId: string | null = null
  readonly ids = new Set<string>()

  get size(): number {
    return this.ids.size
  }

  begin(sessionId: string, messageId: string): void {
    if (!sessionId.trim() || !messageId.trim()) return
    // One session is tracked at a time; a deletion in another one drops the former marks.
    if (this.sessionId !== sessionId) this.clear()
    this.sessionId = sessionId
    this.ids.add(messageId)
  }

  end(messageId: string, sessionId?: string): void {
    // A late end for another session must not remove a mark of the tracked one.
    if (!messageId.trim() || (sessionId !== undefined && sessionId !== this.sessionId)) return
    this.ids.delete(messageId)
    if (!this.size) this.sessionId = null
  }

  clear(): void {
    this.ids.clear()
    this.sessionId = null
  }

  has(messageId: string, sessionId?: string | null): boolean {
    // Without a session the id alone decides.
    return this.ids.has(messageId) && (!sessionId || sessionId === this.sessionId)
  }

  filterRows<Row extends { messageId: string }>(rows: Row[], sessionId?: string | null): Row[] {
    // With nothing marked the same array comes back, not a copy.
    return this.size ? rows.filter(({ messageId }) => !this.has(messageId, sessionId)) : rows
  }
}

import { letterSortTime, type Letter, type LetterListQuery, type LetterPage } from './letter-records'
import type { LetterBox, MailboxCategory } from './letter-records'
import type { IsCurrent } from './revision'

const PAGE_SIZE = 50

interface Stream {
  query: LetterListQuery
  cursor: string | null
  done: boolean
  /** Fetched, but not yet handed out. */
  buffer: Letter[]
}

type FetchPage = (query: LetterListQuery, cursor: string | null) => Promise<LetterPage>

/** What the inbox is joined from: own capsules come back to it when their time has come. */
function queriesOf(box: LetterBox, category: MailboxCategory): LetterListQuery[] {
  const mailboxKey = category === 'all' ? undefined : category
  if (box === 'sent') return [{ direction: 'mask_to_npc', mailboxKey }]
  const ownCapsules: LetterListQuery = { mailboxKey: 'time_capsule', direction: 'mask_to_npc' }
  const capsules = [
    { ...ownCapsules, deliverDue: true },
    { ...ownCapsules, legacyAge: true },
  ]
  if (category === 'time_capsule') return capsules
  if (mailboxKey) return [{ mailboxKey, direction: 'npc_to_mask' }]
  return [{ direction: 'npc_to_mask', excludeMailboxKey: 'time_capsule' }, ...capsules]
}

/** Merges several lists of the server into one, newest first. */
export class LetterMailboxPager {
  private streams: Stream[]

  constructor(
    box: LetterBox,
    category: MailboxCategory,
    private readonly fetchPage: FetchPage,
  ) {
    this.streams = queriesOf(box, category).map((query) => ({ query, cursor: null, done: false, buffer: [] }))
  }

  get hasMore(): boolean {
    return this.streams.some(({ done, buffer }) => !done || buffer.length > 0)
  }

  /** Up to 50 letters; none, and nothing is lost, when the caller no longer wants them. */
  async next(isCurrent: IsCurrent): Promise<Letter[]> {
    if (!isCurrent()) return []
    const streams = await Promise.all(this.streams.map((stream) => this.filled(stream)))
    if (!isCurrent()) return []
    const taken: Letter[] = []
    // The next letter of an empty stream that goes on could be the newest of all.
    while (taken.length < PAGE_SIZE && streams.every(({ done, buffer }) => done || buffer.length)) {
      const newest = newestStream(streams)
      if (!newest) break
      taken.push(newest.buffer.shift()!)
    }
    this.streams = streams
    return taken
  }

  private async filled(stream: Stream): Promise<Stream> {
    const { query, cursor, done, buffer } = stream
    if (done || buffer.length >= PAGE_SIZE) return { ...stream, buffer: [...buffer] }
    const { letters, nextCursor } = await this.fetchPage(query, cursor)
    return { query, buffer: [...buffer, ...letters], cursor: nextCursor, done: nextCursor === null }
  }
}

function newestStream(streams: Stream[]): Stream | undefined {
  let newest: Stream | undefined
  let time = -Infinity
  for (const stream of streams) {
    const head = stream.buffer[0]
    if (head && letterSortTime(head) > time) {
      newest = stream
      time = letterSortTime(head)
    }
  }
  return newest
}

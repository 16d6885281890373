/*
 * Answers four read-only lookups within one conversation: text search, browsing by bucket, the
 * days that have messages, and the first message of a time window. A request names its
 * conversation, and the messages its account can see there, minus revoked ones, are filtered
 * afresh each time, so nothing is kept between calls. Search pages by offset, while browsing pages
 * by a message's order. The rest relies on the messages arriving oldest first: the two paged lists
 * reverse them, the two day lookups do not.
 */
import { conversationFor } from '../chat/delivery'
import { accountOf } from '../chat/message-routes'
import { visibleMessages, type StoredMessage } from '../chat/records'
import { toWire } from '../chat/wire'
import type { CreateDomain } from '../context'
import { ApiFailure, text, type RequestContext } from '../http'

const BASE = '/v1/rerazozivuriv/messages'
const PAGE_SIZE = 30

/**
 * A picture without a URL does not count as an image, as there would be nothing to show for it.
 */
const BUCKETS: Record<string, (message: StoredMessage) => boolean> = {
  date: () => true,
  image: ({ messageKind, metadata }) => messageKind === 'image' && Boolean(metadata?.imageUrl),
  voice: ({ messageKind }) => ['voice', 'voice_memo'].includes(messageKind),
  trade: ({ messageKind }) => ['red_packet', 'transfer'].includes(messageKind),
}

/** Finding messages of one conversation: by text, by kind and by day. */
export const chatSearch: CreateDomain = (backend) => {
  const remaining = (context: RequestContext) => {
    const account = accountOf(backend, context)
    const { conversationLocalId } = conversationFor(
      backend,
      account,
      text(context.req.query('conversationLocalId')),
    )
    return visibleMessages(backend, account, conversationLocalId).filter((message) => !message.isRevoked)
  }
  const wire = (messages: StoredMessage[]) => messages.map((message) => toWire(backend, message))

  return {
    routes(app) {
      app.get(`${BASE}/search`, (context) => {
        const wanted = text(context.req.query('q')).toLowerCase()
        // An empty string is contained in every text, so without this check a blank query would
        // return the whole conversation.
        if (!wanted) throw new ApiFailure(400, 'query_required')
        const limit = pageSize(context)
        const offset = Math.max(0, Number(context.req.query('offset')) || 0)
        // A non-empty displayText is searched instead of the body, so that hits match what is
        // displayed.
        const hits = remaining(context)
          .filter(({ body, displayText }) => (displayText || body).toLowerCase().includes(wanted))
          .reverse()
        const end = offset + limit
        return context.json({
          items: wire(hits.slice(offset, end)),
          limit,
          offset,
          nextOffset: end < hits.length ? end : null,
        })
      })

      app.get(`${BASE}/browse`, (context) => {
        const { bucket = '', kind, beforeMessageOrder } = context.req.query()
        // The own-property check keeps a bucket such as "toString" from finding a function
        // inherited from Object.
        const belongs = Object.hasOwn(BUCKETS, bucket) && BUCKETS[bucket]
        if (!belongs) throw new ApiFailure(400, 'invalid_bucket')
        const limit = pageSize(context)
        const found = remaining(context)
          .filter((message) => belongs(message) && (!kind || message.messageKind === kind))
          .filter(
            ({ messageOrder }) => !beforeMessageOrder || Number(messageOrder) < Number(beforeMessageOrder),
          )
          .reverse()
        const page = found.slice(0, limit)
        const last = page.at(-1)
        // The cursor is the last message of the page, and the filter above takes strictly smaller
        // orders, so that message is not repeated. Messages that arrive meanwhile do not shift the
        // following page, as they would with an offset.
        const nextCursor =
          last && found.length > limit ? { createdAt: last.createdAt, messageOrder: last.messageOrder } : null
        return context.json({ items: wire(page), limit, nextCursor })
      })

      app.get(`${BASE}/browse-days`, (context) => {
        const offset = Number(context.req.query('utcOffsetMinutes'))
        if (!Number.isFinite(offset)) throw new ApiFailure(400, 'invalid_utc_offset')
        // Shifts the time and then reads it as UTC: with an offset of 480, 17:00Z on 1 January
        // becomes 01:00 on 2 January and counts for that day.
        const localDay = ({ createdAt }: StoredMessage) =>
          new Date(Date.parse(createdAt) + offset * 60_000).toISOString().slice(0, 10)
        return context.json({ days: [...new Set(inWindow(context, remaining(context)).map(localDay))] })
      })

      app.get(`${BASE}/browse-day`, (context) =>
        context.json({ messageId: inWindow(context, remaining(context))[0]?.id ?? null }),
      )
    },
  }
}

function pageSize(context: RequestContext): number {
  // A missing, unreadable or zero limit becomes 30, -5 becomes 1 and 500 becomes 100.
  return Math.min(100, Math.max(1, Number(context.req.query('limit')) || PAGE_SIZE))
}

function inWindow(context: RequestContext, messages: StoredMessage[]): StoredMessage[] {
  const from = Date.parse(context.req.query('from') ?? '')
  const to = Date.parse(context.req.query('to') ?? '')
  // A missing or unreadable date parses to NaN, which fails the comparison too; hence the negated
  // form instead of from >= to. The window includes its start and excludes its end, so adjoining
  // windows share no message.
  if (!(from < to)) throw new ApiFailure(400, 'invalid_window')
  return messages.filter(({ createdAt }) => Date.parse(createdAt) >= from && Date.parse(createdAt) < to)
}

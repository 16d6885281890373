/*
 * Registers the HTTP routes through which an account lists, reads and clears its conversations and
 * messages. A handler first settles which account the request speaks for, then works on what that
 * account may see. Deleting is one-sided here: it sets a mark or adds ids in the account's own
 * inbox, and the shared messages stay for the other members. After such a change the unread count
 * is worked out again before the snapshot is pushed, because the snapshot takes the count from the
 * inbox.
 */
import type { Hono } from 'hono'
import type { Backend } from '../context'
import { announceSummary } from '../engagement/summary'
import { assertIdentity } from '../domains/identities'
import { ApiFailure, readJson, text, type RequestContext, type RequestEnv } from '../http'
import { toConversationRow } from './conversation-row'
import { CHAT_APP, conversationFor, pushSnapshot } from './delivery'
import { chatIn, inboxOf, messagesIn, visibleMessages, type StoredMessage } from './records'
import { recountUnread } from './unread'
import { toWire } from './wire'

const BASE = '/v1/rerazozivuriv'
const PAGE_SIZE = 30

/** The account that a request speaks for, once it is known to be this user's. */
export function accountOf(backend: Backend, context: RequestContext, body?: Record<string, unknown>): string {
  // An account named in the body wins over one in the query; handlers that pass no body rely on
  // the query alone.
  const account = text(body?.forVirtualAccountId) || text(context.req.query('forVirtualAccountId'))
  if (!account) throw new ApiFailure(400, 'invalid_for_virtual_account_id')
  // The handlers use the returned account without another ownership check, so this has to come
  // before the return.
  assertIdentity(backend, context.get('session').userId, { virtualAccountId: account })
  return account
}

export function conversationRoutes(backend: Backend, app: Hono<RequestEnv>): void {
  app.get(`${BASE}/conversations`, (context) => {
    const account = accountOf(backend, context)
    const items = Object.values(chatIn(backend).conversations)
      .filter((each) => each.memberAccounts.includes(account) && !each.deletedAt)
      .filter((each) => !inboxOf(backend, account, each.conversationLocalId).hidden)
      .map((each) => toConversationRow(backend, account, each))
    return context.json({ items })
  })

  app.post(`${BASE}/conversations/soft-delete`, async (context) => {
    const body = await readJson(context)
    const account = accountOf(backend, context, body)
    const conversation = conversationFor(backend, account, text(body.conversationLocalId))
    const inbox = inboxOf(backend, account, conversation.conversationLocalId)
    // Clears everything up to the newest order for this account alone. With lastOrder at 12 the
    // mark becomes '12', and the next message, with order 13, lies beyond it.
    inbox.clearedThrough = String(conversation.lastOrder)
    if (body.clearConversationPrefs === true) {
      // The remark belongs to the friend, not to the conversation.
      inbox.prefs = { wechatPeerRemark: inbox.prefs.wechatPeerRemark }
      // Takes the conversation out of the list until storeMessage resets the flag with the next
      // message. Without clearConversationPrefs it stays listed, only emptied.
      inbox.hidden = true
    }
    recountUnread(backend, account, conversation.conversationLocalId)
    pushSnapshot(backend, account, conversation)
    announceSummary(backend, context.get('session').userId)
    return context.json({ ok: true })
  })

  app.post(`${BASE}/conversations/:id/read`, async (context) => {
    const account = accountOf(backend, context)
    const conversation = conversationFor(backend, account, context.req.param('id'))
    const seen = text((await readJson(context)).seenThroughMessageId)
    const inbox = inboxOf(backend, account, conversation.conversationLocalId)
    const messages = messagesIn(backend, conversation.conversationLocalId)
    // Without an id the newest message counts as seen. An id that is not in the conversation finds
    // nothing, and the answer then just repeats the present count.
    const through = seen ? messages.find((message) => message.id === seen) : messages.at(-1)
    // Keeps the mark from moving back: with readThrough at '10', a late report for order 8 changes
    // nothing. Orders are stored as strings and compared as numbers, since as text '9' would come
    // after '10'.
    if (through && Number(through.messageOrder) >= Number(inbox.readThrough)) {
      inbox.readThrough = through.messageOrder
      recountUnread(backend, account, conversation.conversationLocalId)
      pushSnapshot(backend, account, conversation)
      announceSummary(backend, context.get('session').userId)
    }
    return context.json({ ok: true, unreadCount: inbox.unread, inboxRevision: String(inbox.revision) })
  })
}

export function messageRoutes(backend: Backend, app: Hono<RequestEnv>): void {
  /** The account's view of the conversation that the query names. */
  const opened = (context: RequestContext) => {
    const account = accountOf(backend, context)
    const conversation = conversationFor(backend, account, text(context.req.query('conversationLocalId')))
    return visibleMessages(backend, account, conversation.conversationLocalId)
  }
  const wire = (messages: StoredMessage[]) => messages.map((message) => toWire(backend, message))

  app.get(`${BASE}/messages`, (context) => {
    const messages = opened(context)
    // Without a cursor the bound is Infinity, which lets every message through and so gives the
    // newest page. The comparison below is strict, so the message at the cursor is not sent a
    // second time.
    const beforeOrder = Number(context.req.query('beforeMessageOrder') ?? Infinity)
    // A missing, zero or non-numeric limit gives PAGE_SIZE, and anything above 200 is cut to 200.
    const limit = Math.min(200, Number(context.req.query('limit')) || PAGE_SIZE)
    const older = messages.filter((message) => Number(message.messageOrder) < beforeOrder)
    // Taken from the end, so the page holds the messages nearest to the cursor, still oldest
    // first. Of 100 older messages with a limit of 30 these are the 71st to the 100th, and the
    // 71st becomes the next cursor.
    const page = older.slice(-limit)
    const [oldest] = page
    return context.json({
      items: wire(page),
      pageInfo: {
        hasMoreOlder: older.length > page.length,
        oldestCursor: oldest ? { createdAt: oldest.createdAt, messageOrder: oldest.messageOrder } : null,
      },
    })
  })

  app.get(`${BASE}/messages/one`, (context) => {
    const { messageId, clientMessageId } = context.req.query()
    // messageId decides alone when both ids are given. With neither, the Boolean test matches
    // nothing and the request ends in a 404.
    const found = opened(context).find((message) =>
      messageId
        ? message.id === messageId
        : Boolean(clientMessageId) && message.clientMessageId === clientMessageId,
    )
    if (!found) throw new ApiFailure(404, 'message_not_found')
    return context.json({ item: toWire(backend, found) })
  })

  app.get(`${BASE}/messages/around`, (context) => {
    const messages = opened(context)
    const at = messages.findIndex((message) => message.id === context.req.query('messageId'))
    if (at < 0) throw new ApiFailure(404, 'message_not_found')
    const before = Number(context.req.query('beforeLimit') ?? 20)
    const after = Number(context.req.query('afterLimit') ?? 20)
    // The end of a slice is exclusive, hence the + 1: position 5 with 2 before and 2 after gives
    // positions 3 to 7. Math.max stops a negative start from being counted from the end of the
    // list.
    return context.json({ items: wire(messages.slice(Math.max(0, at - before), at + after + 1)) })
  })

  app.post(`${BASE}/messages/soft-delete`, async (context) => {
    const body = await readJson(context)
    const account = accountOf(backend, context, body)
    const ids = Array.isArray(body.messageIds) ? body.messageIds.map(text).filter(Boolean) : []
    if (!ids.length) throw new ApiFailure(400, 'invalid_message_ids')
    const softDeletedIds: string[] = []
    // The request names messages but no conversation, so each one the account takes part in is
    // searched. Ids found in none of them are left out of softDeletedIds and cause no error.
    for (const [conversationLocalId, conversation] of Object.entries(chatIn(backend).conversations)) {
      if (!conversation.memberAccounts.includes(account)) continue
      const messageIds = messagesIn(backend, conversationLocalId)
        .map(({ id }) => id)
        .filter((id) => ids.includes(id))
      if (!messageIds.length) continue
      inboxOf(backend, account, conversationLocalId).removedIds.push(...messageIds)
      recountUnread(backend, account, conversationLocalId)
      softDeletedIds.push(...messageIds)
      // The user's other pages show them still.
      backend.hub.command(context.get('session').userId, {
        appId: CHAT_APP,
        commandType: `${CHAT_APP}.remove_messages`,
        payload: { conversationLocalId, messageIds },
      })
      pushSnapshot(backend, account, conversation)
    }
    backend.state.changed()
    return context.json({ softDeletedIds })
  })
}

/*
 * Runs an assistant chat with one stored talk per virtual account. A user's message is saved and
 * answered after a pause with a prepared line; an auto session plays a ready-made dialogue, turn
 * by turn, into the same talk. Lines the backend speaks are saved and then pushed to the user as
 * hub commands, with thinking signals around each reply. Routes and signals both pass the account
 * through the same ownership check before touching its talk.
 */
import { randomUUID } from 'node:crypto'
import { chatIn, membersOf, messagesIn } from '../chat/records'
import type { Backend, CreateDomain, SignalInput } from '../context'
import { ApiFailure, text, type RequestContext } from '../http'
import { ANSWERS, OTHER_ANSWERS, SECRET_TALKS } from '../people/assistant-lines'
import { findByVirtualAccount, onPeopleGone } from './characters'
import { assertIdentity } from './identities'

interface StoredMessage {
  messageId: string
  side: 'user' | 'assistant'
  text: string
  ticketId: string | null
  createdAt: string
}

const APP = 'zovadudureveviv'
const MESSAGES = `/v1/${APP}/messages`

/** An assistant for each identity of the user, and for each of their characters. */
export const assistant: CreateDomain = (backend) => {
  /** By virtual account. */
  const state = backend.state.slice('assistant', () => ({ talks: {} as Record<string, StoredMessage[]> }))
  // Ignores who was removed and instead drops each talk whose account can no longer be found.
  // Object.keys gives a separate list, so deleting during the loop is fine.
  onPeopleGone(backend, () => {
    for (const account of Object.keys(state.talks)) {
      if (!findByVirtualAccount(backend, account)) delete state.talks[account]
    }
  })

  // Lower-cases the account, so a header and a signal envelope that differ in case reach the same
  // talk.
  const own = (userId: string, given: unknown): string => {
    const virtualAccountId = text(given).toLowerCase()
    if (!virtualAccountId) throw new ApiFailure(400, 'no_active_mask')
    assertIdentity(backend, userId, { virtualAccountId })
    return virtualAccountId
  }
  const accountOf = (context: RequestContext) =>
    own(context.get('session').userId, context.req.header('x-virtual-account-id'))
  // Creates the list on first use, even for a read, and returns the stored array, so callers can
  // push to it or empty it directly.
  const talkOf = (account: string) => (state.talks[account] ??= [])

  const say = (
    { userId }: SignalInput,
    account: string,
    message: Pick<StoredMessage, 'side' | 'text'> & { ticketId?: string },
  ) => {
    // A given ticketId replaces the null default, while the id and time come last and are set
    // here.
    const stored: StoredMessage = {
      ticketId: null,
      ...message,
      messageId: randomUUID(),
      createdAt: new Date().toISOString(),
    }
    talkOf(account).push(stored)
    backend.state.changed()
    send(userId, 'message_appended', { conversationLocalId: account, message: stored })
  }
  const send = (userId: string, type: string, payload: Record<string, unknown>) =>
    backend.hub.command(userId, { appId: APP, commandType: `${APP}.${type}`, payload })

  /** Thinks for a while, then speaks. */
  const answer = (input: SignalInput, account: string, reply: string, next?: () => void) => {
    const ticketId = randomUUID()
    const thinking = { conversationLocalId: account, ticketId }
    send(input.userId, 'npc_thinking_start', thinking)
    // Longer replies take longer: 50 characters wait 1200 + 600 = 1800 ms, and from 234 characters
    // on the wait stays at 4000 ms.
    backend.later(Math.min(4000, 1200 + reply.length * 12), () => {
      say(input, account, { side: 'assistant', text: reply, ticketId })
      send(input.userId, 'npc_thinking_stop', thinking)
      next?.()
    })
  }

  return {
    routes(app) {
      app.get(MESSAGES, (context) => {
        const before = context.req.query('before')
        // ISO times of this fixed form sort as text. The comparison is strict, so passing the
        // oldest message's time fetches the page before it without repeating that message.
        const messages = talkOf(accountOf(context)).filter(({ createdAt }) => !before || createdAt < before)
        // Takes the newest end of what is left; a missing, zero or non-numeric limit becomes 50.
        return context.json({ messages: messages.slice(-(Number(context.req.query('limit')) || 50)) })
      })
      app.delete(MESSAGES, (context) => {
        // Empties the stored array in place; splice returns the removed messages, which gives the
        // count.
        const deleted = talkOf(accountOf(context)).splice(0).length
        backend.state.changed()
        return context.json({ deleted })
      })
      app.delete(`${MESSAGES}/:id`, (context) => {
        const account = accountOf(context)
        // An unknown id removes nothing and still gets the 204.
        state.talks[account] = talkOf(account).filter(
          ({ messageId }) => messageId !== context.req.param('id'),
        )
        backend.state.changed()
        return context.body(null, 204)
      })
    },
    signals: {
      [`${APP}.user_message`]: (input) => {
        const account = own(input.userId, input.envelope.virtualAccountId)
        const words = text(input.payload.text)
        if (!words) throw new ApiFailure(400, 'text_required')
        // Stored here and not through say, so no message_appended command goes out for it; the
        // caller gets the id back instead.
        const message: StoredMessage = {
          messageId: randomUUID(),
          side: 'user',
          text: words,
          ticketId: null,
          createdAt: new Date().toISOString(),
        }
        talkOf(account).push(message)
        backend.state.changed()
        answer(input, account, replyTo(backend, account, words))
        return { messageId: message.messageId }
      },
      [`${APP}.auto_session_request`]: (input) => {
        const account = own(input.userId, input.envelope.virtualAccountId)
        // The talk's length picks the dialogue: if there were three, a talk of 4 messages would
        // start the one at index 1.
        const talk = SECRET_TALKS[talkOf(account).length % SECRET_TALKS.length] ?? []
        // Plays one turn, waits until its reply has been spoken plus 1200 ms, then calls itself
        // with the rest; an empty rest ends it. The signal returns right after the first question.
        const goOn = ([turn, ...rest]: typeof talk): void => {
          if (!turn) return
          const [question, reply] = turn
          say(input, account, { side: 'user', text: question })
          answer(input, account, reply, () => backend.later(1200, () => goOn(rest)))
        }
        goOn(talk)
        return {}
      },
    },
  }
}

function replyTo(backend: Backend, account: string, words: string): string {
  const fitting = ANSWERS.find(({ about }) => about.test(words))
  // Without a matching subject, the length of the message chooses the line, so the same words get
  // the same answer.
  if (!fitting) return OTHER_ANSWERS[words.length % OTHER_ANSWERS.length] ?? ''
  return fitting.answer(latestFriendLine(backend, account))
}

/** The newest text that a character has written to this account. */
function latestFriendLine(backend: Backend, account: string): { friend: string; said: string } {
  // Takes the last non-blank message by someone else from each conversation of this account, then
  // sorts those newest first and keeps the first. This relies on messagesIn listing messages in
  // time order.
  const [latest] = Object.values(chatIn(backend).conversations)
    .filter(({ memberAccounts }) => memberAccounts.includes(account))
    .flatMap((conversation) =>
      messagesIn(backend, conversation.conversationLocalId)
        .filter(({ senderVirtualAccountId, body }) => senderVirtualAccountId !== account && body.trim())
        .slice(-1)
        .map((message) => ({ message, members: membersOf(backend, conversation) })),
    )
    .sort((a, b) => b.message.createdAt.localeCompare(a.message.createdAt))
  const sender = latest?.members.find(
    ({ virtualAccountId }) => virtualAccountId === latest.message.senderVirtualAccountId,
  )
  // Fallbacks keep the answer complete when nobody has written yet or the sender is no longer
  // among the members.
  return { friend: sender?.displayName ?? '对方', said: latest?.message.body ?? '在吗' }
}

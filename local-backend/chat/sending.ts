/*
 * Handles what the user does in a conversation: writing, quoting, patting, sending money,
 * recalling, and asking for an answer or a new one. A signal is first tied to a checked account
 * and its conversation, then tested for the right to write, and then sent down the path for its
 * kind. Ordinary kinds get their extra fields from a table, are stored, announced to listeners
 * and, if the user wants automatic replies, answered. The helpers that open a signal and find a
 * message are shared with other modules.
 */
import { createBackendEvent } from '../backend-event'
import type { Backend, SignalHandler, SignalInput } from '../context'
import { replyPreferencesOf } from '../domains/accounts'
import { findByVirtualAccount, findCharacter, type CharacterRecord } from '../domains/characters'
import { assertMayWrite } from '../domains/friends'
import { assertIdentity } from '../domains/identities'
import { ApiFailure, text } from '../http'
import { sendMoney, settleMoney, type MoneyKind } from '../wallet/envelopes'
import { conversationFor, pushSnapshot, pushUpdate, removeForAll, storeMessage } from './delivery'
import { messagesIn, type Conversation, type StoredMessage } from './records'
import { answer } from './replies'
import { findSticker, findStickerPack, stickerMessage } from './stickers'
import { previewOf } from './wire'

/**
 * Made by `openSending`, so the account has passed the identity check before any handler sees it.
 */
interface Sending {
  input: SignalInput
  account: string
  conversation: Conversation
}

/** Kinds that store a message, and what each adds to it. */
const KINDS: Record<string, (backend: Backend, sending: Sending) => Partial<StoredMessage>> = {
  text: (backend, { input }) => ({ metadata: mentionsIn(backend, input.payload) }),
  voice: (_, { input }) => ({ metadata: { displayDuration: input.payload.displayDuration ?? null } }),
  image: (_, { input }) => ({ metadata: { imageUrl: text(input.payload.imageUrl) || null } }),
  sticker(backend, { input }) {
    const sticker = findSticker(backend, input.userId, text(input.payload.stickerId))
    if (!sticker) throw new ApiFailure(404, 'wechat_sticker_not_found')
    // These fields are spread last into the stored message, so they win over the text that the
    // client sent.
    return stickerMessage(sticker, findStickerPack(backend, input.userId, text(input.payload.stickerPackId)))
  },
  quote(backend, { input, conversation }) {
    const quoted = findMessage(backend, conversation, input.payload.quotedMessageId)
    // A recalled message has lost its content, so there is nothing left to quote.
    if (quoted.isRevoked) throw new ApiFailure(409, 'wechat_quote_target_revoked')
    return {
      metadata: {
        ...mentionsIn(backend, input.payload),
        quotedMessageId: quoted.id,
        quotedPreview: previewOf(quoted),
        quotedSenderCharacterId: senderIdOf(backend, conversation, quoted),
      },
    }
  },
  // No target id means the other member of the chat.
  pat_dm: (backend, sending) => pat(backend, sending, ''),
  pat_group: (backend, sending) => pat(backend, sending, text(sending.input.payload.patTargetCharacterId)),
}

const userWrote = createBackendEvent<[message: StoredMessage, conversation: Conversation]>()
/** For those who act on what the user writes, beside the character's answer. */
export const onUserMessage = userWrote.on

/**
 * Money, pats and relationship letters aren't in the list and stay as they are.
 */
const RECALLABLE = ['text', 'quote', 'image', 'voice', 'sticker']
/** Lines that nobody said: they don't come between an answer and its rewriting. */
const UNSPOKEN = ['system', 'pat_dm', 'pat_group', 'handwritten_letter']

/** `rerazozivuriv.message`: everything that the user does in a conversation. */
export function messageSignal(backend: Backend): SignalHandler {
  return (input) => {
    const sending = openSending(backend, input)
    const { conversation, account } = sending
    const kind = text(input.payload.messageKind) || 'text'
    // Stands before the branches, so recalling, regenerating and money need the right to write as
    // well.
    assertMayWrite(backend, conversation, 'wechat_peer_not_friend')

    // Starts an answer without storing anything. It works with `autoReply` off too, since that
    // setting is read just after a message is stored.
    if (kind === 'reply_trigger') {
      answer(backend, conversation, input.userId)
      return {}
    }
    if (kind === 'regenerate_last_npc_message') return regenerate(backend, sending)
    if (kind === 'recall') return recall(backend, sending)
    if (kind === 'red_packet' || kind === 'transfer') return moneySignal(backend, sending, kind)
    // `hasOwn` keeps inherited names such as 'toString' from passing as a kind.
    const build = Object.hasOwn(KINDS, kind) && KINDS[kind]
    if (!build) throw new ApiFailure(400, 'unsupported_message_kind')

    // The builder runs before `storeMessage` is called, so an unknown sticker or a recalled quote
    // throws while nothing is stored yet. Its fields come last and replace the defaults: a pat,
    // for example, brings its own body.
    const message = storeMessage(backend, conversation, {
      senderVirtualAccountId: account,
      messageKind: kind,
      body: String(input.payload.userText ?? ''),
      clientMessageId: input.clientEventId,
      ...build(backend, sending),
    })
    // Runs after the handler has returned the message id.
    backend.later(400, () => pushSnapshot(backend, account, conversation))
    userWrote.emit(backend, message, conversation)
    if (replyPreferencesOf(backend, input.userId).autoReply) answer(backend, conversation, input.userId)
    return { messageId: message.id }
  }
}

export function openSending(backend: Backend, input: SignalInput): Sending {
  // The account named in the payload goes before the one on the envelope.
  const account = text(input.payload.initiatorVirtualAccountId) || text(input.envelope.virtualAccountId)
  // Both ids come from the client, so they are checked before the conversation is looked up for
  // the account.
  assertIdentity(backend, input.userId, {
    virtualAccountId: account,
    characterId: text(input.payload.initiatorCharacterId),
  })
  return {
    input,
    account,
    conversation: conversationFor(backend, account, text(input.payload.conversationLocalId)),
  }
}

/** Whom a group message addresses, by the names they have now. */
function mentionsIn(
  backend: Backend,
  { mentionScope, mentionedCharacterIds }: Record<string, unknown>,
): StoredMessage['metadata'] {
  // `nextSpeakers` reads this scope from the newest message and lets all characters present
  // answer.
  if (mentionScope === 'all')
    return { mentionScope, mentions: [{ characterId: null, displayName: '所有人' }] }
  if (mentionScope !== 'people' || !Array.isArray(mentionedCharacterIds)) return null
  // Ids without a character drop out. If none is left, the lists are empty and a single character
  // answers, as if nobody had been named.
  const people = mentionedCharacterIds.flatMap((id) => findCharacter(backend, text(id)) ?? [])
  return {
    mentionScope,
    mentionedCharacterIds: people.map(({ id }) => id),
    mentions: people.map(({ id, displayName }) => ({ characterId: id, displayName })),
  }
}

/** Money leaves the sender and enters the chat in one step; taking it or sending it back is another. */
function moneySignal(
  backend: Backend,
  { input, account, conversation }: Sending,
  kind: MoneyKind,
): Record<string, unknown> {
  const { walletAction, walletAmount, targetMessageId } = input.payload
  if (walletAction === 'receive' || walletAction === 'refund') {
    // Searched in this conversation alone, so money from another chat ends in a 404 before
    // anything is settled.
    const target = findMessage(backend, conversation, targetMessageId)
    settleMoney(backend, target.id, account, walletAction === 'receive' ? 'received' : 'refunded')
    return { messageId: target.id }
  }
  if (walletAction !== 'send') throw new ApiFailure(400, 'unknown_wallet_action')
  // The client's event id goes along as it does for other messages. Unlike those, money neither
  // emits `userWrote` nor starts an answer here.
  const message = sendMoney(backend, {
    conversation,
    senderAccount: account,
    kind,
    amount: walletAmount,
    text: text(input.payload.text),
    clientMessageId: input.clientEventId,
  })
  backend.later(400, () => pushSnapshot(backend, account, conversation))
  return { messageId: message.id }
}

/**
 * Throws instead of returning undefined, so quoting, recalling and settling can use the result
 * without a check.
 */
export function findMessage(backend: Backend, conversation: Conversation, id: unknown): StoredMessage {
  const found = messagesIn(backend, conversation.conversationLocalId).find(
    (message) => message.id === text(id),
  )
  if (!found) throw new ApiFailure(404, 'message_not_found')
  return found
}

function senderIdOf(backend: Backend, conversation: Conversation, message: StoredMessage): string | null {
  const account = message.senderVirtualAccountId
  // A sender who is no longer a member, or a system line without one, gives null.
  return conversation.memberAccounts.includes(account ?? '')
    ? (characterAt(backend, account)?.id ?? null)
    : null
}

function pat(backend: Backend, { account, conversation }: Sending, targetId: string): Partial<StoredMessage> {
  // A target that isn't found leaves the name blank and the id null. Otherwise the id in the
  // metadata makes the patted character the one who answers.
  const target = targetId
    ? findCharacter(backend, targetId)
    : characterAt(backend, conversation.memberAccounts.find((member) => member !== account) ?? null)
  return {
    body: `你拍了拍${target?.displayName ?? ''}`,
    metadata: { patTargetCharacterId: target?.id ?? null },
  }
}

function recall(backend: Backend, { input, account, conversation }: Sending): Record<string, unknown> {
  const message = findMessage(backend, conversation, input.payload.recalledMessageId)
  // Compared with the account that sends this signal, so one's own messages pass and a character's
  // don't.
  if (message.senderVirtualAccountId !== account) throw new ApiFailure(403, 'wechat_recall_forbidden')
  if (!RECALLABLE.includes(message.messageKind)) throw new ApiFailure(400, 'wechat_recall_kind_not_allowed')
  // Edited in place: the message keeps its id, order and sender, and an answer that is waiting on
  // it sees the change. Clearing the metadata also takes away the picture, sticker or quote.
  Object.assign(message, {
    isRevoked: true,
    revokedAt: new Date().toISOString(),
    body: '消息已撤回',
    metadata: null,
  })
  pushUpdate(backend, conversation, message)
  return { messageId: message.id }
}

/** Only the last run of a character's messages can be written again. */
function regenerate(backend: Backend, { input, conversation }: Sending): Record<string, unknown> {
  const spoken = messagesIn(backend, conversation.conversationLocalId).filter(
    ({ messageKind }) => !UNSPOKEN.includes(messageKind),
  )
  const last = spoken.findLast(({ isRevoked }) => !isRevoked)
  const isReply = characterAt(backend, last?.senderVirtualAccountId ?? null)?.characterType === 'npc'
  // The client names the message it means. If another has come in since, the ids differ and
  // nothing is removed.
  if (!last || !isReply || last.id !== text(input.payload.targetMessageId)) {
    throw new ApiFailure(400, 'invalid_target', 'targetMessageId must be the last NPC message')
  }
  // What the user has taken back still parts the answers before it from those after it.
  const end = spoken.indexOf(last) + 1
  const isOthers = (message: StoredMessage) => message.senderVirtualAccountId !== last.senderVirtualAccountId
  // With user, A1, A2, A3 the last line of somebody else is at index 0 and `end` is 4, so slice(1,
  // 4) takes the three answers. Without any such line, -1 + 1 starts at the beginning.
  const replies = spoken.slice(spoken.slice(0, end).findLastIndex(isOthers) + 1, end)
  // Has to happen before `answer`, which takes the newest message as the one to reply to;
  // otherwise that would be the old answer.
  removeForAll(
    backend,
    conversation,
    replies.map(({ id }) => id),
  )
  answer(backend, conversation, input.userId)
  return {}
}

/**
 * System lines have no account and so no character.
 */
function characterAt(backend: Backend, account: string | null): CharacterRecord | null {
  return account ? findByVirtualAccount(backend, account) : null
}

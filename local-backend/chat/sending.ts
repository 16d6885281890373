import type { Backend, SignalHandler, SignalInput } from '../context'
import { replyPreferencesOf } from '../domains/accounts'
import { findByVirtualAccount, findCharacter, type CharacterRecord } from '../domains/characters'
import { assertIdentity } from '../domains/identities'
import { ApiFailure, text } from '../http'
import { conversationFor, pushSnapshot, pushUpdate, removeForAll, storeMessage } from './delivery'
import { messagesIn, type Conversation, type StoredMessage } from './records'
import { answer } from './replies'
import { previewOf } from './wire'

interface Sending {
  input: SignalInput
  account: string
  conversation: Conversation
}

/** Kinds that store a message, and what each adds to it. */
const KINDS: Record<string, (backend: Backend, sending: Sending) => Partial<StoredMessage>> = {
  text: () => ({}),
  voice: (_, { input }) => ({ metadata: { displayDuration: input.payload.displayDuration ?? null } }),
  image: (_, { input }) => ({ metadata: { imageUrl: text(input.payload.imageUrl) || null } }),
  quote(backend, { input, conversation }) {
    const quoted = findMessage(backend, conversation, input.payload.quotedMessageId)
    return {
      metadata: {
        quotedMessageId: quoted.id,
        quotedPreview: previewOf(quoted),
        quotedSenderCharacterId: senderIdOf(backend, conversation, quoted),
      },
    }
  },
  pat_dm: (backend, sending) => pat(backend, sending, ''),
  pat_group: (backend, sending) => pat(backend, sending, text(sending.input.payload.patTargetCharacterId)),
}

/** `rerazozivuriv.message`: everything that the user does in a conversation. */
export function messageSignal(backend: Backend): SignalHandler {
  return (input) => {
    const sending = openSending(backend, input)
    const { conversation, account } = sending
    const kind = text(input.payload.messageKind) || 'text'

    if (kind === 'reply_trigger') {
      answer(backend, conversation, input.userId)
      return {}
    }
    if (kind === 'regenerate_last_npc_message') return regenerate(backend, sending)
    if (kind === 'recall') return recall(backend, sending)
    const build = KINDS[kind]
    if (!build) throw new ApiFailure(400, 'unsupported_message_kind')

    const message = storeMessage(backend, conversation, {
      senderVirtualAccountId: account,
      messageKind: kind,
      body: String(input.payload.userText ?? ''),
      clientMessageId: input.clientEventId,
      ...build(backend, sending),
    })
    backend.later(400, () => pushSnapshot(backend, account, conversation))
    if (replyPreferencesOf(backend, input.userId).autoReply) answer(backend, conversation, input.userId)
    return { messageId: message.id }
  }
}

export function openSending(backend: Backend, input: SignalInput): Sending {
  const account = text(input.payload.initiatorVirtualAccountId) || text(input.envelope.virtualAccountId)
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

function findMessage(backend: Backend, conversation: Conversation, id: unknown): StoredMessage {
  const found = messagesIn(backend, conversation.conversationLocalId).find(
    (message) => message.id === text(id),
  )
  if (!found) throw new ApiFailure(404, 'message_not_found')
  return found
}

function senderIdOf(backend: Backend, conversation: Conversation, message: StoredMessage): string | null {
  const account = message.senderVirtualAccountId
  return conversation.memberAccounts.includes(account ?? '')
    ? (characterAt(backend, account)?.id ?? null)
    : null
}

function pat(backend: Backend, { account, conversation }: Sending, targetId: string): Partial<StoredMessage> {
  const target = targetId
    ? findCharacter(backend, targetId)
    : characterAt(backend, conversation.memberAccounts.find((member) => member !== account) ?? null)
  const name = characterAt(backend, account)?.displayName ?? ''
  return {
    body: `${name} 拍了拍 ${target?.displayName ?? ''}`,
    metadata: { patTargetCharacterId: target?.id ?? null },
  }
}

function recall(backend: Backend, { input, account, conversation }: Sending): Record<string, unknown> {
  const message = findMessage(backend, conversation, input.payload.recalledMessageId)
  if (message.senderVirtualAccountId !== account) throw new ApiFailure(403, 'recall_not_allowed')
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
  const messages = messagesIn(backend, conversation.conversationLocalId)
  const last = messages.at(-1)
  if (!last || last.id !== text(input.payload.targetMessageId)) {
    throw new ApiFailure(400, 'invalid_target', 'targetMessageId must be the last NPC message')
  }
  const start =
    messages.findLastIndex((message) => message.senderVirtualAccountId !== last.senderVirtualAccountId) + 1
  removeForAll(
    backend,
    conversation,
    messages.slice(start).map((message) => message.id),
  )
  answer(backend, conversation, input.userId)
  return {}
}

function characterAt(backend: Backend, account: string | null): CharacterRecord | null {
  return account ? findByVirtualAccount(backend, account) : null
}

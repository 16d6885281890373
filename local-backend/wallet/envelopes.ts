/*
 * Moves money between the two members of a direct conversation by way of a message. sendMoney
 * debits the sender and keeps a pending envelope; settle later credits one side and closes it,
 * whether the receiver acts, a character's timer fires or the lifetime is over. Only personas have
 * their money booked, so a character's half of a movement is left out. Envelope and chat message
 * share one id, by which settle finds the message and updates what it shows.
 */
import { randomUUID } from 'node:crypto'
import { deliver, pushUpdate, storeMessage } from '../chat/delivery'
import { chatIn, messagesIn, type Conversation, type StoredMessage } from '../chat/records'
import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { ApiFailure } from '../http'
import { moveMoney, requireOpenCard, type Movement } from './ledger'

export type MoneyKind = 'red_packet' | 'transfer'
/**
 * The final states: 'received' credits the receiver, the other two give the money back to the
 * sender.
 */
type Outcome = 'received' | 'refunded' | 'expired_refunded'

/** Money that travels in a message until somebody takes it or it goes back. */
export interface Envelope {
  /**
   * Also the id of the chat message and the key in the envelopes slice.
   */
  messageId: string
  conversationLocalId: string
  kind: MoneyKind
  /** Cents. */
  amount: number
  text: string
  status: 'pending' | Outcome
  senderAccount: string
  receiverAccount: string
  createdAt: string
  expiresAt: string
  settledAt: string | null
}

/**
 * Cents, so 2,000 whole units. It binds red packets that a persona sends, not transfers.
 */
const RED_PACKET_LIMIT = 200_000
const LIFETIME_MS = 24 * 60 * 60 * 1000
const CHARACTER_TAKES_MS = 4000
const NAMES: Record<MoneyKind, string> = { red_packet: '红包', transfer: '转账' }

const envelopesIn = (backend: Backend) =>
  backend.state.slice<Record<string, Envelope>>('envelopes', () => ({}))

export function findEnvelope(backend: Backend, messageId: string): Envelope | null {
  return envelopesIn(backend)[messageId] ?? null
}

export interface MoneySending {
  conversation: Conversation
  senderAccount: string
  kind: MoneyKind
  /** Whole units with at most two decimals, as the app sends them. */
  amount: unknown
  text: string
  clientMessageId: string | null
}

/** Takes the money from the sender and puts it into a message, in one step. */
export function sendMoney(backend: Backend, sending: MoneySending): StoredMessage {
  const { conversation, senderAccount, kind, text, clientMessageId } = sending
  // Without a second member there is no receiver, which is refused just like a conversation that
  // is not direct.
  const receiverAccount = conversation.memberAccounts.find((member) => member !== senderAccount)
  if (conversation.kind !== 'direct' || !receiverAccount)
    throw new ApiFailure(400, 'wechat_wallet_direct_only')
  // Rounding removes what floating point leaves behind: 19.99 * 100 is 1998.9999999999998 and
  // becomes 1999. Input that is no number turns into NaN and fails the next check, and so does
  // 0.004, which rounds to 0.
  const amount = Math.round(Number(sending.amount) * 100)
  if (!Number.isSafeInteger(amount) || amount <= 0) throw new ApiFailure(400, 'wechat_wallet_invalid_amount')

  const sender = personaAt(backend, senderAccount)
  // The open card, the limit and the receiver's wallet switch matter only when a persona pays; a
  // character's gift skips all three.
  if (sender) {
    requireOpenCard(backend, sender.ownerUserId)
    if (kind === 'red_packet' && amount > RED_PACKET_LIMIT) {
      throw new ApiFailure(400, 'wechat_wallet_red_packet_amount_exceeds_limit')
    }
    const receiver = findByVirtualAccount(backend, receiverAccount)
    if (receiver?.characterType === 'npc' && !receiver.wechatWalletEnabled) {
      throw new ApiFailure(403, 'wechat_wallet_disabled_for_character')
    }
  }
  const now = Date.now()
  const envelope: Envelope = {
    messageId: randomUUID(),
    conversationLocalId: conversation.conversationLocalId,
    kind,
    amount,
    text,
    status: 'pending',
    senderAccount,
    receiverAccount,
    createdAt: new Date(now).toISOString(),
    expiresAt: new Date(now + LIFETIME_MS).toISOString(),
    settledAt: null,
  }
  // The debit comes first: if it throws, there is neither an envelope nor a message that promises
  // money nobody has paid.
  payInto(backend, envelope, senderAccount, 'debit', `发出${NAMES[kind]}`)
  envelopesIn(backend)[envelope.messageId] = envelope
  awaitCharacter(backend, envelope)
  const bring = sender ? storeMessage : deliver
  return bring(backend, conversation, {
    id: envelope.messageId,
    senderVirtualAccountId: senderAccount,
    messageKind: kind,
    body: `[${NAMES[kind]}]${text}`,
    clientMessageId,
    metadata: { walletAmount: amount, walletStatus: 'pending', walletText: text },
  })
}

/** The receiver takes the money or sends it back. Repeating what has been done moves nothing. */
export function settleMoney(
  backend: Backend,
  messageId: string,
  account: string,
  outcome: 'received' | 'refunded',
): void {
  const envelope = findEnvelope(backend, messageId)
  if (!envelope) throw new ApiFailure(404, 'message_not_found')
  if (envelope.receiverAccount !== account) throw new ApiFailure(403, 'wechat_wallet_not_receiver')
  // The lifetime is also checked when the receiver acts, so an overdue envelope goes back at this
  // point. The request itself then ends in the 409 below, even if it asked for a refund, because
  // 'expired_refunded' is not 'refunded'.
  if (envelope.status === 'pending' && Date.parse(envelope.expiresAt) <= Date.now()) {
    settle(backend, envelope, 'expired_refunded')
  }
  // Comes before the two refusals, so that a retried request succeeds without a second credit.
  if (envelope.status === outcome) return
  if (envelope.status === 'expired_refunded') throw new ApiFailure(409, 'wechat_wallet_envelope_expired')
  if (envelope.status !== 'pending') throw new ApiFailure(409, 'wechat_wallet_envelope_settled')
  settle(backend, envelope, outcome)
}

/** Picks up what a stop of the server has interrupted. */
export function resumeEnvelopes(backend: Backend, userId: string): void {
  for (const envelope of pendingOf(backend, userId)) {
    // An envelope that is still in time waits the full CHARACTER_TAKES_MS again, however long it
    // had waited before.
    if (Date.parse(envelope.expiresAt) <= Date.now()) settle(backend, envelope, 'expired_refunded')
    else awaitCharacter(backend, envelope)
  }
}

/** As if a day had passed. */
export function expireEnvelopes(backend: Backend, userId: string): void {
  // Does not look at expiresAt: whatever is pending goes back at once.
  for (const envelope of pendingOf(backend, userId)) settle(backend, envelope, 'expired_refunded')
}

/**
 * The user may own either end of the envelope. The filter gives an array of its own, so callers
 * can settle envelopes while they go through it.
 */
function pendingOf(backend: Backend, userId: string): Envelope[] {
  return Object.values(envelopesIn(backend)).filter(
    ({ status, senderAccount, receiverAccount }) =>
      status === 'pending' &&
      [senderAccount, receiverAccount].some(
        (account) => findByVirtualAccount(backend, account)?.ownerUserId === userId,
      ),
  )
}

function awaitCharacter(backend: Backend, envelope: Envelope): void {
  // A persona's envelope waits for the user to decide. An account that is not found counts as no
  // persona, so its envelope is taken by the timer as well.
  if (personaAt(backend, envelope.receiverAccount)) return
  backend.later(CHARACTER_TAKES_MS, () => {
    // The envelope may have been settled while the timer ran, for example by expireEnvelopes.
    // Without this check the money would be paid out twice.
    if (envelope.status === 'pending') settle(backend, envelope, 'received')
  })
}

/**
 * Does not check the status itself: callers must pass a pending envelope only, or a second credit
 * is booked.
 */
function settle(backend: Backend, envelope: Envelope, outcome: Outcome): void {
  const { kind, senderAccount, receiverAccount, messageId, conversationLocalId } = envelope
  if (outcome === 'received') payInto(backend, envelope, receiverAccount, 'credit', `收到${NAMES[kind]}`)
  else payInto(backend, envelope, senderAccount, 'credit', `${NAMES[kind]}退还`)
  envelope.status = outcome
  envelope.settledAt = new Date().toISOString()
  backend.state.changed()

  const conversation = chatIn(backend).conversations[conversationLocalId]
  const message = messagesIn(backend, conversationLocalId).find(({ id }) => id === messageId)
  // The money has moved and the status is set by now; without a conversation or message there is
  // just nothing left to show.
  if (!conversation || !message) return
  message.metadata = { ...message.metadata, walletStatus: outcome }
  pushUpdate(backend, conversation, message)
  // A transfer changes its own message only; an opened red packet also gets a line in the chat.
  if (outcome === 'received' && kind === 'red_packet') announceOpened(backend, conversation, envelope)
}

function announceOpened(backend: Backend, conversation: Conversation, envelope: Envelope): void {
  const { senderAccount, receiverAccount } = envelope
  const nameOf = (account: string) => findByVirtualAccount(backend, account)?.displayName ?? ''
  // The notice speaks to the user: either their persona has opened the packet, or the other side
  // has opened theirs.
  const body = personaAt(backend, receiverAccount)
    ? `你领取了${nameOf(senderAccount)}的红包`
    : `${nameOf(receiverAccount)}领取了你的红包`
  deliver(backend, conversation, {
    senderVirtualAccountId: null,
    messageKind: 'system',
    body,
    metadata: { kind: 'wechat.wallet_notice', walletKind: 'red_packet' },
  })
}

/** Characters need no purse; only what a user gains or loses is booked. */
function payInto(
  backend: Backend,
  { kind, amount, messageId, conversationLocalId, senderAccount, receiverAccount }: Envelope,
  account: string,
  direction: Movement['direction'],
  title: string,
): void {
  const persona = personaAt(backend, account)
  if (!persona) return
  // The other end of the envelope, whichever way the money goes. On a refund the account is the
  // sender's again, so the row names the receiver who did not keep the money.
  const other = findByVirtualAccount(backend, account === senderAccount ? receiverAccount : senderAccount)
  moveMoney(backend, persona.ownerUserId, {
    title,
    direction,
    amount,
    sourceType: `wechat_${kind}`,
    sourceIconType: kind,
    messageId,
    conversationLocalId,
    counterpartyDisplayName: other?.displayName,
    counterpartyAvatarUrl: other?.avatarUrl || undefined,
  })
}

/**
 * Gives null both for an unknown account and for a character that is no persona; callers treat the
 * two alike.
 */
function personaAt(backend: Backend, account: string): CharacterRecord | null {
  const character = findByVirtualAccount(backend, account)
  return character?.characterType === 'persona' ? character : null
}

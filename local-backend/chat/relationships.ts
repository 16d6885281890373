/*
 * Lets the user ask a character for a new relationship, has the character decide some seconds
 * later, and switches the bond between them on or off. Both signals go through the same checks
 * first. An invite is stored as a pending message, and a timer that knows just its id later marks
 * it as chosen, changes the profile if the character agrees, and sends the reply. The pending
 * status on the stored message is what marks an open question, so after a restart the timer can be
 * set again from the messages alone.
 */
import { relationshipGroupOf } from '../../src/characters/data/relationships'
import type { Backend, SignalHandler, SignalInput } from '../context'
import { ownCharacter, type CharacterRecord } from '../domains/characters'
import { assertMayWrite } from '../domains/friends'
import { ApiFailure, text } from '../http'
import { dataChanged } from './data-changed'
import { deliver, pushUpdate, storeMessage } from './delivery'
import { messagesIn, type Conversation, type StoredMessage } from './records'
import { openSending } from './sending'

/**
 * Milliseconds from the invite to the decision. A resumed invite waits this long again from the
 * start.
 */
const THINKS_MS = 8000
const SKIN = 'romantic_blush'
/** Whoever has said less than this is still getting to know the other. */
const FIRST_WORDS = 6
/**
 * The keys come back as `chosenOptionKey` on a decided invite, and `comesTooSoon` looks for 'keep'
 * among them, so they must stay in step.
 */
const OPTIONS = [
  { key: 'accept', label: '好，我愿意' },
  { key: 'keep', label: '先保持现在这样' },
]

/** `rerazozivuriv.relationship_change_invite`: the relationship changes once the character has agreed. */
export function relationshipInviteSignal(backend: Backend): SignalHandler {
  return (input) => {
    const { account, conversation, character } = openRelationship(backend, input)
    const relationship = text(input.payload.relationship)
    if (!relationship) throw new ApiFailure(400, 'relationship_required')
    // Asking for what they already are would change nothing but the bond, which has its own
    // signal.
    if (relationship === character.structuredProfile.relationship) {
      throw new ApiFailure(400, 'relationship_change_invite_bond_only')
    }
    // One open question per conversation, whichever relationship it is about.
    const isOpen = messagesIn(backend, conversation.conversationLocalId).some(
      ({ messageKind, metadata }) =>
        messageKind === 'relationship_change_invite' && metadata?.status === 'pending',
    )
    if (isOpen) throw new ApiFailure(409, 'relationship_change_invite_pending')

    // The wished relationship and the bond are kept in the metadata because the decision, perhaps
    // after a restart, reads them from there and not from the signal.
    const invite = storeMessage(backend, conversation, {
      senderVirtualAccountId: account,
      messageKind: 'relationship_change_invite',
      body: `想和${character.displayName}成为${relationship}`,
      clientMessageId: input.clientEventId,
      metadata: {
        letterSkinKey: SKIN,
        options: OPTIONS,
        status: 'pending',
        relationship,
        bondEnabled: input.payload.bondEnabled === true,
      },
    })
    awaitDecision(backend, conversation, character, invite.id)
    return { messageId: invite.id }
  }
}

/** `rerazozivuriv.relationship_bond_switch`: takes effect at once. */
export function bondSwitchSignal(backend: Backend): SignalHandler {
  return (input) => {
    const { character } = openRelationship(backend, input)
    // Anything but a literal true switches the bond off, a missing value too.
    setBond(backend, character, input.payload.bondEnabled === true)
    return {}
  }
}

/** Invitations on which a stopped server left the character thinking. */
export function resumeInvites(
  backend: Backend,
  conversation: Conversation,
  character: CharacterRecord,
): void {
  for (const { id, messageKind, metadata } of messagesIn(backend, conversation.conversationLocalId)) {
    if (messageKind === 'relationship_change_invite' && metadata?.status === 'pending') {
      awaitDecision(backend, conversation, character, id)
    }
  }
}

function openRelationship(backend: Backend, input: SignalInput) {
  const { account, conversation } = openSending(backend, input)
  const character = ownCharacter(backend, input.userId, text(input.payload.npcCharacterId))
  // The character and the conversation are named separately in the payload, so it takes this check
  // to tie them together.
  if (!conversation.memberAccounts.includes(character.virtualAccountId)) {
    throw new ApiFailure(403, 'wechat_not_friends')
  }
  assertMayWrite(backend, conversation)
  return { account, conversation, character }
}

function awaitDecision(
  backend: Backend,
  conversation: Conversation,
  character: CharacterRecord,
  inviteId: string,
): void {
  backend.later(THINKS_MS, () => {
    // Looked up again after the wait. An invite that is gone or already decided ends here, so a
    // second timer for the same one changes nothing and sends no second reply.
    const invite = messagesIn(backend, conversation.conversationLocalId).find(({ id }) => id === inviteId)
    if (invite?.metadata?.status !== 'pending') return
    const { relationship, bondEnabled } = invite.metadata
    // Judged before the outcome is written: the search for an earlier 'keep' runs over the user's
    // messages, this invite included.
    const isAgreed = !comesTooSoon(backend, conversation, character, invite)
    const chosenOptionKey = isAgreed ? 'accept' : 'keep'
    invite.metadata = { ...invite.metadata, status: 'chosen', chosenOptionKey }
    pushUpdate(backend, conversation, invite)
    if (isAgreed) {
      character.structuredProfile = { ...character.structuredProfile, relationship }
      // Comes after the profile, since it stamps the record and announces the change.
      setBond(backend, character, bondEnabled === true)
    }
    deliver(backend, conversation, {
      senderVirtualAccountId: character.virtualAccountId,
      messageKind: 'relationship_change_reply',
      body: isAgreed
        ? `你的信我看了好几遍。那从今天起，我们就是${String(relationship)}了。`
        : '你的信我看了好几遍。我很在意你，只是我们才刚认识，我想先保持现在这样，慢慢来。过些日子，你再问我一次，好吗？',
      metadata: { letterSkinKey: SKIN },
    })
  })
}

/** Love after a handful of words. Who asks again means it. */
function comesTooSoon(
  backend: Backend,
  { conversationLocalId }: Conversation,
  { structuredProfile }: CharacterRecord,
  { senderVirtualAccountId, metadata }: StoredMessage,
): boolean {
  const isLove = (relationship: unknown) => relationshipGroupOf(String(relationship ?? '')) === 'romance'
  // Friendship and the like are never too soon, nor is a step from one romance to another.
  if (!isLove(metadata?.relationship) || isLove(structuredProfile.relationship)) return false
  const said = messagesIn(backend, conversationLocalId).filter(
    (message) => message.senderVirtualAccountId === senderVirtualAccountId,
  )
  // The invite itself counts. With four messages before it there are five, fewer than six, and the
  // answer is 'keep'; with five before it the character agrees. A second try finds the earlier
  // 'keep' and passes at any count.
  return said.length < FIRST_WORDS && !said.some((message) => message.metadata?.chosenOptionKey === 'keep')
}

function setBond(backend: Backend, character: CharacterRecord, enabled: boolean): void {
  character.cultivationType = enabled ? 'cultivate' : null
  character.updatedAt = new Date().toISOString()
  dataChanged(backend, character.ownerUserId, 'friendships', 'conversations')
}

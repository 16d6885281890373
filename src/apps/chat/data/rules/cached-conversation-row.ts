/*
 * Reads an untyped value into a list row, field by field, so that a damaged copy gives either a
 * complete row or null. Only the local id and the kind are indispensable; the other fields fall
 * back to a default, null or undefined. Keys that are not named here are dropped, so a new field
 * of the row has to be added here too, or it is lost on the way.
 */
import { isDictionary, oneOf, textOf, trimmedText } from '@/platform/read-values'
import type { ConversationSummary } from './conversation-summary'

/** A row as it is written to the device and read from it; null when it could not be shown. */
export function cachedConversationRow(raw: unknown): ConversationSummary | null {
  if (!isDictionary(raw)) return null
  const conversationLocalId = trimmedText(raw.conversationLocalId)
  const conversationKind = oneOf(['group', 'direct'], raw.conversationKind)
  // Without an id the row cannot be told from others, and without a known kind no title rule
  // applies.
  if (!conversationLocalId || !conversationKind) return null
  return {
    conversationId: optionalText(raw.conversationId),
    conversationLocalId,
    lastPreview: textOf(raw.lastPreview),
    lastSide: oneOf(['npc', 'system'], raw.lastSide) ?? 'user',
    isSystemLine: raw.isSystemLine === true || undefined,
    lastMessageAt: textOf(raw.lastMessageAt),
    lastSenderDisplayName: textOrNull(raw.lastSenderDisplayName),
    lastSenderDeleted: Boolean(raw.lastSenderDeleted),
    lastSenderAvatarUrl: textOrNull(raw.lastSenderAvatarUrl),
    conversationKind,
    groupName: textOrNull(raw.groupName),
    groupAvatarUrl: textOrNull(raw.groupAvatarUrl),
    groupMemberNamesPreview: textOrNull(raw.groupMemberNamesPreview),
    directPeerDisplayName: textOrNull(raw.directPeerDisplayName),
    directPeerCharacterId: textOrNull(raw.directPeerCharacterId),
    directPeerDeleted: Boolean(raw.directPeerDeleted),
    directPeerAvatarUrl: textOrNull(raw.directPeerAvatarUrl),
    historyOnly: typeof raw.historyOnly === 'boolean' ? raw.historyOnly : undefined,
    directPeerWechatRemark: textOrNull(raw.directPeerWechatRemark),
    pinnedAt: textOrNull(raw.pinnedAt),
    unreadCount: wholeCount(raw.unreadCount),
    inboxId: optionalText(raw.inboxId),
    inboxRevision: optionalText(raw.inboxRevision),
    sortMessageOrder: textOrNull(raw.sortMessageOrder),
    accessState: oneOf(['active', 'history_only', 'hidden'], raw.accessState),
  }
}

/**
 * An empty text counts as absent here, hence `||` and not `??`.
 */
const textOrNull = (value: unknown): string | null => textOf(value) || null
const optionalText = (value: unknown): string | undefined => textOf(value) || undefined

/**
 * Keeps "not known" apart from zero: 2.7 becomes 2 and -3 becomes 0, but NaN or the text "5" gives
 * undefined.
 */
function wholeCount(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? Math.max(0, Math.floor(value)) : undefined
}

/*
 * Adds up rows of letter counts for a mailbox category, as unread, sent or received, and finds
 * when the next capsule is due. Counts not yet known are null: as unread they give zero, while a
 * total stays null and so differs from that of an empty mailbox.
 */
import type { LetterBox, LetterCountRow, MailboxCategory } from '../data/letter-records'

const isIn = (category: MailboxCategory) => (row: LetterCountRow) =>
  category === 'all' || row.mailboxKey === category

export function unreadIn(counts: LetterCountRow[] | null, category: MailboxCategory): number {
  return (counts ?? []).filter(isIn(category)).reduce((sum, { unreadCount }) => sum + (unreadCount ?? 0), 0)
}

/** Null until the counts are known. */
export function totalIn(
  counts: LetterCountRow[] | null,
  category: MailboxCategory,
  box: LetterBox,
): number | null {
  if (!counts) return null
  // One row of own capsules can count in both boxes, as sent by its count and as received by its
  // inboxCount.
  const lettersOf = box === 'sent' ? sentIn : receivedIn
  return counts.filter(isIn(category)).reduce((sum, row) => sum + lettersOf(row), 0)
}

const sentIn = ({ direction, count }: LetterCountRow): number => (direction === 'mask_to_npc' ? count : 0)

/** Of capsules, only one's own come back; what characters answer lies inside them. */
function receivedIn({ mailboxKey, direction, count, inboxCount }: LetterCountRow): number {
  if (mailboxKey === 'time_capsule') return direction === 'mask_to_npc' ? (inboxCount ?? count) : 0
  return direction === 'npc_to_mask' ? count : 0
}

export function nextCapsuleAt(counts: LetterCountRow[] | null): string | null {
  const own = counts?.find(
    ({ mailboxKey, direction }) => mailboxKey === 'time_capsule' && direction === 'mask_to_npc',
  )
  return own?.nextDeliverAt ?? null
}

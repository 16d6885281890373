/*
 * Makes the title of a meeting: the session's own when it has one that isn't blank, else one built
 * from the names of those taking part.
 */
import type { MeetSessionSummary } from './meet-records'

const filled = (names: readonly string[]): string[] => names.map((name) => name.trim()).filter(Boolean)

export function meetDefaultTitle(names: readonly string[]): string {
  const known = filled(names)
  if (!known.length) return '一场见面'
  // A, B and C give 和A、B等人的见面, while A and B give 和A、B的见面; blank names are gone before the count.
  return known.length > 2 ? `和${known.slice(0, 2).join('、')}等人的见面` : `和${known.join('、')}的见面`
}

export type TitledSession = Pick<MeetSessionSummary, 'displayTitle' | 'participantNames'> &
  Partial<Pick<MeetSessionSummary, 'participants'>>

export function namesOfSession({ participants = [], participantNames }: TitledSession): string[] {
  return participants.length ? participants.map(({ name }) => name) : participantNames
}

export function meetDisplayTitle(session: TitledSession): string {
  return session.displayTitle?.trim() || meetDefaultTitle(namesOfSession(session))
}

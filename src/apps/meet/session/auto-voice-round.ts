import type { MeetMessageRow } from '../data/meet-rows'
import { isGatedRow } from '../stage/line-state'

const isSpoken = ({ side, messageId, characterName }: MeetMessageRow): boolean =>
  side === 'character' && Boolean(messageId.trim()) && Boolean(characterName?.trim())

/** What the characters say in a round, as it is read aloud. */
export function spokenLinesOf(rows: readonly MeetMessageRow[], round: number): MeetMessageRow[] {
  return rows
    .filter((row) => isSpoken(row) && row.round === round)
    .sort((a, b) => a.displayOrder - b.displayOrder || (a.messageId < b.messageId ? -1 : 1))
}

/** The first round that is all there and still has a line to read. */
export function nextAutoVoiceRound(
  rows: readonly MeetMessageRow[],
  handled: Readonly<Record<string, true>>,
): number | null {
  const rounds = rows
    .filter((row) => row.side === 'character' && Number.isFinite(row.round) && !handled[row.messageId])
    .map(({ round }) => round)
  const isReady = (round: number): boolean => {
    const lines = spokenLinesOf(rows, round)
    const isShown = lines.every((row) => row.revealed && !isGatedRow(row))
    return isShown && lines.some((row) => !handled[row.messageId])
  }
  return [...new Set(rounds)].sort((a, b) => a - b).find(isReady) ?? null
}

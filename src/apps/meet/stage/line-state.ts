/*
 * Answers what a line may offer, from its row alone: a voice button, a translation, or neither.
 */
import type { MeetMessageRow } from '../data/meet-rows'

/** The server still prepares the line. */
export function isGatedRow({ requiresLanguageGate, languageGateStatus }: MeetMessageRow): boolean {
  return requiresLanguageGate || languageGateStatus === 'pending'
}

export const hasStoredMeetVoice = ({ voiceUrl }: MeetMessageRow): boolean => Boolean(voiceUrl?.trim())

export function canShowMeetVoiceButton(
  row: MeetMessageRow,
  { sessionAllowsSynth, showsTyping }: { sessionAllowsSynth: boolean; showsTyping: boolean },
): boolean {
  // Without a character's name there is no button, even if a voice is stored.
  const isSpoken = row.side === 'character' && Boolean(row.characterName?.trim())
  // A stored voice is enough where the session can't make new ones.
  return isSpoken && !showsTyping && !isGatedRow(row) && (sessionAllowsSynth || hasStoredMeetVoice(row))
}

/** The translation, where it says something else than the line itself. */
export function usableTranslation({ zhTranslation, text }: MeetMessageRow): string {
  // Empty means that there is nothing to show, be it missing, blank or the same as the line.
  const translation = zhTranslation?.trim() ?? ''
  return translation === text.trim() ? '' : translation
}

export function isTranslatable(row: MeetMessageRow): boolean {
  // A translation that is already there counts even when no new one may be requested.
  return row.side === 'character' && (row.canRequestZhTranslation || usableTranslation(row) !== '')
}

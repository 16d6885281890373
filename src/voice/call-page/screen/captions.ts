/*
 * Turns the call state into caption lines in a fixed order, leaving out those without text.
 */
import { LocalStorageAdapter } from '@/platform/storage'
import type { VoiceCallState } from '../../call/voice-call-state'

/**
 * Read once, when the module loads; a later change of the stored value shows after a reload.
 */
const areAsked = readAsked()

function readAsked(): boolean {
  try {
    return new LocalStorageAdapter().getItem('cw.debug.voice_call_asr_captions') === '1'
  } catch {
    return false
  }
}

/** The lines under the name: the translation, and for developers all that is heard. */
export function captionsOf(
  { partialText, userText, npcText, peerName, zhSubtitleOn }: VoiceCallState,
  translation: string,
  isDebugging: boolean,
): { key: string; text: string }[] {
  const heard = isDebugging && areAsked
  // A prefix already in the translation is removed before the new one is added, so "译: hi" becomes
  // "译：hi" and not a doubled prefix.
  return [
    { key: 'partial', text: heard ? partialText : '' },
    { key: 'user', text: heard && userText && `我：${userText}` },
    { key: 'npc', text: heard && npcText && `${peerName}：${npcText}` },
    { key: 'zh', text: zhSubtitleOn && translation && `译：${translation.replace(/^\s*译\s*[:：]\s*/, '')}` },
  ].flatMap(({ key, text }) => (text ? [{ key, text }] : []))
}

import type { SpeechOptions } from '@/apps/chat/data/active-voice-call'
import { trimmedText } from '@/platform/read-values'

const TEXTS = ['ttsScript', 'ttsVoiceId', 'ttsLanguage', 'ttsEmotion', 'ttsModel'] as const
const NUMBERS = ['ttsSpeed', 'ttsVolume'] as const

/** How a line is to be spoken; what isn't given stays out of the message. */
export function speechFields(options: SpeechOptions): SpeechOptions {
  const texts = TEXTS.map((key) => [key, trimmedText(options[key])] as const).filter(([, text]) => text)
  const numbers = NUMBERS.filter((key) => options[key] != null && String(options[key]).trim() !== '')
    .map((key) => [key, Number(options[key])] as const)
    .filter(([, value]) => Number.isFinite(value))
  return Object.fromEntries([...texts, ...numbers])
}

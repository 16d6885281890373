const VOICE_MISSING = '请在角色资料页配置声音'
const ACCENT_MISMATCH = '请使用口音一致的官方声音'
const GENERAL = {
  play: '语音播放失败，电池不会扣减',
  revoice: '重新朗读失败，电池不会扣减，请重试',
}

/** What a refusal is known by: its code, or else its message. */
export function errorCodeOf(error: unknown): string {
  const { code } = Object(error) as { code?: unknown }
  if (typeof code === 'string' && code.trim()) return code.trim()
  return (error instanceof Error ? error.message : String(error ?? '')).trim()
}

/** Why a character can't call: its voice is missing, or speaks another language. Null for other reasons. */
export function voiceSetupErrorText(error: unknown): string | null {
  switch (errorCodeOf(error)) {
    case 'voice_missing':
    case 'wechat_voice_tts_voice_missing':
      return VOICE_MISSING
    case 'official_accent_mismatch':
    case 'wechat_voice_tts_language_unsupported':
      return ACCENT_MISMATCH
    default:
      return null
  }
}

export function isBatteryInsufficientError(error: unknown): boolean {
  return errorCodeOf(error) === 'battery_insufficient'
}

/** Why a character's voice message can't be played or read again; null where the caller asks or tells more itself. */
export function voiceMessageErrorText(error: unknown, mode: keyof typeof GENERAL): string | null {
  const isPlay = mode === 'play'
  switch (errorCodeOf(error)) {
    case 'wechat_voice_tts_voice_missing':
      return VOICE_MISSING
    case 'wechat_voice_tts_language_unsupported':
      return ACCENT_MISMATCH
    case 'wechat_voice_tts_settings_unchanged':
      return isPlay ? GENERAL.play : '音色一致，无法重新朗读'
    case 'wechat_voice_tts_revoice_confirmation_required':
      return isPlay ? GENERAL.play : null
    case 'battery_insufficient':
      return isPlay ? null : GENERAL.revoice
    default:
      return GENERAL[mode]
  }
}

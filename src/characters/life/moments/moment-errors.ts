/*
 * Chooses the words for what went wrong with a moment. Thrown errors are reduced to a code and
 * looked up in one table, with the caller's fallback for unknown codes. Codes stored with a photo
 * or a spoken inner voice are judged together with their status. There an empty string or null
 * means that this place has nothing to say, for instance because another one says it.
 */
import type { DialogOptions } from '@/ui/dialog/use-dialog'
import type { CharacterMoment } from '../data/moment-records'

export interface MomentNoticeDialog {
  title: string
  message: string
  confirmText: string
}

const NO_BATTERY = 'battery_insufficient'
const NO_BATTERY_TEXT = 'Corvane电量不足'
const NOTHING_TO_PICTURE_TEXT = '这一刻还没有状态和穿着。'
const NOT_SEEN_TEXT = '这次没有看下来。'
const FAILED_TEXT = '失败了，请重试'
const WRONG_ACCENT_TEXT = '请使用口音一致的官方声音'

const ERROR_TEXTS = new Map([
  ['character_moment_record_not_found', '这一刻已经更新，请刷新后重试'],
  ['no_reference', '还没有 Ta 的照片'],
  ['plan_missing', NOT_SEEN_TEXT],
  ['caption_empty', NOTHING_TO_PICTURE_TEXT],
  ['character_moment_voice_missing', '先给 Ta 配置一个声音。'],
  ['inner_voice_empty', FAILED_TEXT],
  ['character_moment_voice_empty', FAILED_TEXT],
  ['wechat_voice_tts_language_unsupported', WRONG_ACCENT_TEXT],
  [NO_BATTERY, NO_BATTERY_TEXT],
])

/**
 * innerVoiceAudioNotice shows nothing for these, although the table above has texts for some of
 * them.
 */
const SILENT_VOICE_ERRORS = [
  NO_BATTERY,
  'battery_service_unavailable',
  'inner_voice_empty',
  'character_moment_voice_empty',
]

/**
 * Accepts whatever was thrown. An object with the code " no_reference " gives "no_reference"; a
 * numeric code, a plain string or null gives "", which finds no text in the table.
 */
export function momentErrorCode(error: unknown): string {
  const code = typeof error === 'object' && error !== null && 'code' in error ? error.code : ''
  return typeof code === 'string' ? code.trim() : ''
}

export const momentErrorText = (error: unknown, fallback: string): string =>
  ERROR_TEXTS.get(momentErrorCode(error)) ?? fallback

export const isBatteryErrorCode = (code: string): boolean =>
  code === NO_BATTERY || code === 'battery_service_unavailable'

export const isVoiceMissingCode = (code: string): boolean =>
  code === 'character_moment_voice_missing' || code === 'wechat_voice_tts_voice_missing'

/**
 * With a playable audioUrl the missing voice doesn't count here; innerVoiceAudioNotice then
 * reports a plain failure instead.
 */
export function isInnerVoiceMissingVoice(moment: CharacterMoment | null | undefined): boolean {
  const { errorCode = '', audioUrl = '' } = moment?.innerVoiceAudio ?? {}
  return isVoiceMissingCode(errorCode) && !audioUrl.trim()
}

export const voiceMissingDialogOptions = (): DialogOptions => ({
  title: '去给 Ta 选一个声音？',
  message: '',
  confirmText: '配置声音',
})

/** Why there is no photo, when that is worth a dialog. */
export function momentPhotoNoticeDialog(moment: CharacterMoment | null): MomentNoticeDialog | null {
  const { status = 'idle', errorCode = '' } = moment?.momentPhoto ?? {}
  const dialog = (message: string) => ({ title: '暂时无法查看', message, confirmText: '知道了' })
  if (status !== 'failed' && status !== 'blocked') return null
  // Has to come before the next check, which would swallow a failed photo that only lacked
  // battery.
  if (errorCode === NO_BATTERY) return dialog(NO_BATTERY_TEXT)
  // Other failures are told by momentPhotoFailureText, and a missing reference photo by the label
  // of the button.
  if (status === 'failed' || errorCode === 'no_reference') return null
  return dialog(errorCode === 'caption_empty' ? NOTHING_TO_PICTURE_TEXT : NOT_SEEN_TEXT)
}

export function momentPhotoFailureText(moment: CharacterMoment | null | undefined): string {
  const { status, errorCode } = moment?.momentPhoto ?? {}
  // Leaves out the battery, for which momentPhotoNoticeDialog has a dialog, so the user isn't told
  // twice.
  return status === 'failed' && errorCode !== NO_BATTERY ? '这次没有看到，请重试' : ''
}

export function innerVoiceAudioNotice(moment: CharacterMoment | null | undefined): string {
  const { status, errorCode = '', audioUrl = '' } = moment?.innerVoiceAudio ?? {}
  if (status !== 'failed' && status !== 'blocked') return ''
  if (SILENT_VOICE_ERRORS.includes(errorCode)) return ''
  if (isVoiceMissingCode(errorCode)) return audioUrl.trim() ? FAILED_TEXT : ''
  return errorCode === 'wechat_voice_tts_language_unsupported' ? WRONG_ACCENT_TEXT : FAILED_TEXT
}

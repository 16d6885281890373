/*
 * Turns failures into short texts for the user by searching their words for known codes. Failures
 * of the material are matched by substring, those of the draft by pattern, and in both tables the
 * first matching row wins. The pattern for vanished material serves both.
 */
import { errorWords } from '../catalogue/tts-voice-error-text'
import { isVideoFile } from './check-clone-file'

const MATERIAL_GONE = '素材已失效'

/** The first that a failure contains. */
const MATERIAL_TEXTS: readonly [text: string, ...codes: string[]][] = [
  ['上传失败，请检查网络后重试', 'clone_material_upload_network_error'],
  ['上传已取消', 'clone_material_upload_aborted'],
  [
    '素材过大',
    'clone_material_upload_http_413',
    'clone_material_too_large',
    '上传文件超过 130MB',
    'video_too_large',
  ],
  ['音频过大', 'voice_audio_too_large', 'clone_audio_too_large', '抽轨后超过'],
  ['素材读取失败', 'media_picker_file_read_failed', 'media_picker_copy_failed', 'media_picker_read_failed'],
  ['这段素材读不出时长，请换一个音频或视频', 'audio_duration_probe_failed'],
  ['视频无声音', 'video_no_audio_track'],
  ['素材太短，请上传或录制 10 秒以上的人声', 'voice_audio_too_short'],
  ['视频声音提取超时', 'video_audio_extract_timeout'],
  ['视频声音提取失败', 'video_audio_extract_failed'],
  ['格式不支持', 'unsupported_clone_material'],
]

/**
 * `isCloneMaterialMissingError` takes the second row by its index, so that row must keep its
 * place.
 */
const DRAFT_TEXTS: readonly [text: string, pattern: RegExp][] = [
  ['素材太短', /2037|voice duration too short/i],
  [MATERIAL_GONE, /specified key does not exist|clone_material_object_missing|声音素材已失效/i],
  ['视频无声音', /video_no_audio_track/i],
  ['试听次数已用完', /preview_generation_limit_reached/i],
  ['试听文案须为 1-100 个字', /preview_text_invalid/i],
]

/** Why a sample couldn't be picked, uploaded or prepared. */
export function cloneMaterialErrorText(error: unknown, file?: File): string {
  const words = errorWords(error)
  // Skips the first element of a row, its text, and compares just the codes after it.
  const text = MATERIAL_TEXTS.find(([, ...codes]) => codes.some((code) => words.includes(code)))?.[0]
  // The size codes don't tell audio from video, so the file decides. Without one the general
  // wording stays.
  if (text === '素材过大' && file && isVideoFile(file)) return '视频过大'
  return text ?? (isCloneMaterialMissingError(error) ? MATERIAL_GONE : '素材处理失败')
}

export function isCloneMaterialMissingError(error: unknown): boolean {
  return DRAFT_TEXTS[1]![1].test(errorWords(error))
}

/** Why no voice came of it. */
export function cloneDraftErrorText(error: unknown, otherwise = '复刻失败，请重试'): string {
  const words = errorWords(error)
  return DRAFT_TEXTS.find(([, pattern]) => pattern.test(words))?.[0] ?? otherwise
}

/**
 * Matches the Chinese words as well as the code, since a refusal may already have been put into
 * words by the time it gets here.
 */
export const isVoiceCardShortage = (error: unknown): boolean =>
  /音色卡不足|voice_card_insufficient/.test(errorWords(error))

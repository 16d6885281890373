import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../../data/rules/chat-message'

const BATTERY_FAILED = '小电池不够，请充电后重试'
const DOWNLOAD_FAILED = '下载失败，本次不消耗小电池'
const MISSING_PERSON = '本次拍照需要参与者的照片。'
const TWO_PEOPLE = '还不能同时把两个人画成本人。'

/** Below the description of a photo that could not be taken, by reason. */
export const IMAGE_BLOCK_NOTES: Readonly<Record<string, string>> = {
  missing_character: '系统需要 Ta 的照片，才能生成这张图。',
  multi_reference: TWO_PEOPLE,
}

const RESEND_QUESTIONS = new Map([
  ['wechat_npc_image_resend_confirm_same', '角色将重新发送照片，确认么？'],
  ['wechat_npc_image_resend_confirm_lens', '将使用新镜头重新拍照，确认么？'],
])
const RESEND_ERRORS = new Map([
  ['battery_insufficient', 'Corvane电量已用完，无法继续互动'],
  ['npc_image_generate_disabled', '暂时不能重新发送照片'],
  ['wechat_npc_image_resend_in_progress', '正在重新发送照片'],
  ['wechat_npc_image_needs_character_photo', '还没有 Ta 的照片'],
])

type Photo = Pick<ChatMessage, 'metadata'>

/** Why a photo was not taken, and what the user can do about it. */
export interface NpcImageBlockedInfo {
  hint: string
  canUpload: boolean
  /** The photo shows several people, whose pictures are uploaded together. */
  opensCast: boolean
}

/** What the user must agree to before the photo is sent again; none for a refusal. */
export function npcImageResendConfirmText(code: string): string | null {
  return RESEND_QUESTIONS.get(code) ?? null
}

export function npcImageResendErrorText(code: string): string {
  return RESEND_ERRORS.get(code) ?? '重新发送失败，请重试'
}

export function isBatteryFailure({ metadata }: Photo): boolean {
  return metadata?.imageGenerateStatus !== 'blocked' && metadata?.imageLensFailure === 'battery_insufficient'
}

export function npcImageFailureText(message: Photo): string {
  if (isBatteryFailure(message)) return BATTERY_FAILED
  return message.metadata?.imageGenerateStatus === 'failed' ? DOWNLOAD_FAILED : ''
}

/** The people whose pictures the photo needs. */
export function npcImageCastCharacterIds({ metadata }: Photo): string[] {
  const ids: unknown[] = Array.isArray(metadata?.imageCastCharacterIds) ? metadata.imageCastCharacterIds : []
  return [...new Set(ids.map(trimmedText).filter(Boolean))].slice(0, 8)
}

export function npcImageBlockedInfo(message: Photo): NpcImageBlockedInfo | null {
  const { metadata } = message
  if (metadata?.imageGenerateStatus !== 'blocked') return null
  const castHint = trimmedText(metadata.imageCastHint)
  if (castHint && npcImageCastCharacterIds(message).length) {
    return { hint: castHint, canUpload: true, opensCast: true }
  }
  switch (metadata.imageBlockReason) {
    case 'missing_character':
      return { hint: MISSING_PERSON, canUpload: true, opensCast: false }
    case 'multi_reference':
      return { hint: TWO_PEOPLE, canUpload: false, opensCast: false }
    default:
      return null
  }
}

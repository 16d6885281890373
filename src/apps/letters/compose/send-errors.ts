/**
 * Tells from an error code whether a letter was refused and which text the user sees. The two are
 * tied together: REFUSALS takes in every key of the text table, so giving a code its own text here
 * also makes it a refusal.
 */
const SEND_ERROR_TEXTS: Record<string, string> = {
  wechat_not_friends: '你们还不是好友，无法寄信',
  letter_reply_forbidden: '这封信无法自由回信',
  letter_paper_invalid: '请检查信件正文和所选篇幅',
  letter_appearance_missing: '选中的样式已删除，请重新选择',
  letter_appearance_conflict: '选中的样式已更新，请确认当前预览',
  letter_deliver_at_invalid: '请选择未来的开启时间',
  letter_age_missing: '请先到角色资料填写当前年龄',
  letter_target_age_invalid: '当前年龄已变化，请返回重新选择收信年龄',
}

/** The letter was refused: it may be changed and sent anew. After any other failure it may have gone out. */
const REFUSALS = new Set([
  ...Object.keys(SEND_ERROR_TEXTS),
  'battery_insufficient',
  'wechat_dm_blocked',
  'wechat_dm_participants_invalid',
  'letter_peer_invalid',
  'letter_signature_invalid',
  'sensitive_input_blocked',
  'letter_type_disabled',
  'letter_type_missing',
  'letter_tier_invalid',
  'letter_envelope_invalid',
  'letter_paper_style_invalid',
  'letter_font_invalid',
  'letter_age_invalid',
  'letter_age_side_invalid',
  'letter_age_type_invalid',
  'letter_photo_invalid',
  'letter_text_color_invalid',
  'object_key_not_owned',
  'invalid_object_key',
  'letter_missing',
])

/**
 * An unknown code is not a refusal, so it counts as a sending that may have gone out.
 */
export const isRefusal = (code: string): boolean => REFUSALS.has(code)

/**
 * Refusals without an entry of their own share the general text with unknown codes.
 */
export const sendErrorText = (code: string): string => SEND_ERROR_TEXTS[code] ?? '寄出失败，请检查后重试'

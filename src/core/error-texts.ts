import { UNANSWERED_TEXTS } from '@/platform/call-outcome'

const TEXTS: readonly [text: string, ...fragments: string[]][] = [
  ['登录状态已失效，请重新登录', 'session_invalid', 'unauthorized'],
  ['操作冲突，请重新尝试', 'client_event_id_conflict'],
  ['角色正在行动，请稍后再改见面的人', 'jianmian_generation_in_progress', '角色正在行动，请稍后再改见面的人'],
  ['这张图片无效，请重新选择', 'invalid_object_key'],
  ['图片不属于当前账号，请重新上传', 'object_key_not_owned'],
  ['图片暂时无法访问，请稍后重试', 'oss_public_url_unavailable'],
  ['地点不存在，请刷新后重试', 'scene_not_found'],
  ['图片过大，请换一张', 'file_too_large', 'too large'],
  ['图片上传失败，请重试', 'upload_failed'],
  [UNANSWERED_TEXTS.late, UNANSWERED_TEXTS.late, 'signal_submit_max_wait', 'timeout', 'timed out'],
  [
    UNANSWERED_TEXTS.offline,
    UNANSWERED_TEXTS.offline,
    'ws_not_connected',
    'ws_connection_closed',
    'ws_send_failed',
    'websocket',
    'network',
    'disconnected',
  ],
]

/** Words, and neither an address, a code nor a line of English. */
export const isForPeople = (text: string): boolean =>
  /\p{Script=Han}/u.test(text) && !/[{}<>]|\/v\d|^[a-z]+(_[a-z]+)+: /.test(text)

/** One short sentence for any failure. `fallback` names what failed, where the failure itself says nothing. */
export function friendlyErrorText(error: unknown, { fallback }: { fallback?: string } = {}): string {
  const message = messageOf(error)
  const lower = message.toLowerCase()
  if (lower.includes('token') && lower.includes('invalid')) return TEXTS[0]![0]
  const known = TEXTS.find(([, ...fragments]) => fragments.some((fragment) => lower.includes(fragment)))
  return known?.[0] ?? fallback ?? (isForPeople(message) ? message.trim() : '操作失败，请重试')
}

function messageOf(error: unknown): string {
  if (error instanceof Error) return error.message
  try {
    return String(error ?? '')
  } catch {
    return '' // an object without a text form
  }
}

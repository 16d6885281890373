/*
 * Turns an error code and an HTTP status into the text for the user. A code in the table wins
 * whatever the status is; the status counts only for `request_failed`, and what is left gets a
 * general text.
 */
import { YOUTH_PIN_INVALID_TEXT } from '@/account/data/youth-rules'

const SESSION_ENDED = '登录已失效，请重新登录'
const UNAVAILABLE = '服务暂时不可用，请稍后重试'

const TEXTS: Record<string, string> = {
  youth_mode_pin_incorrect: '监护人密码错误，请重试',
  youth_mode_pin_locked: '尝试次数过多，请 15 分钟后再试',
  youth_mode_pin_invalid: YOUTH_PIN_INVALID_TEXT,
  youth_mode_not_enabled: '账号状态已同步，请稍候',
  youth_mode_already_enabled: '未成年人模式已开启',
  not_authenticated: SESSION_ENDED,
  unauthorized: SESSION_ENDED,
  session_invalid: SESSION_ENDED,
  network_error: '网络异常，请检查网络后重试',
  database_unavailable: UNAVAILABLE,
  response_parse_failed: '服务端响应异常，请稍后重试',
}

export function youthModeErrorText(code = '', status = 0): string {
  // `hasOwn` keeps a code such as `toString` from finding a member inherited from
  // Object.prototype.
  if (Object.hasOwn(TEXTS, code)) return TEXTS[code]!
  if (code === 'request_failed') {
    if (status === 404) return '当前版本不支持此操作，请更新 App 后重试'
    if (status === 401 || status === 403) return SESSION_ENDED
    if (status >= 500) return UNAVAILABLE
  }
  return '操作失败，请稍后重试'
}

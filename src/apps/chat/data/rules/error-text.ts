import { isForPeople } from '@/core/error-texts'
import { trimmedText } from '@/platform/read-values'

export function errorMessageText(error: unknown): string {
  return error instanceof Error ? error.message : String(error ?? '')
}

/** For the user, to whom a bare code of the server or a line of English says nothing. */
export function wechatErrorText(error: unknown, fallback: string): string {
  const text = trimmedText(errorMessageText(error))
  if (text === 'wechat_conversation_not_found') return '会话不存在或已删除'
  return isForPeople(text) ? text : fallback
}

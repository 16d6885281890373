/*
 * Asks the server whether a conversation should show the permission prompt, and with which texts.
 * A failed answer is thrown as a settings error.
 */
import { callApi } from '@/platform/call-api'
import { settingsHttpError } from './settings-http'

/** A character asks whether it may write first. */
export interface ProactivePermissionPrompt {
  show: boolean
  characterId?: string
  displayName?: string
  title?: string
  body?: string
}

const TEXTS = ['characterId', 'displayName', 'title', 'body'] as const

export async function getWechatProactivePermissionPrompt(request: {
  userId: string
  conversationLocalId: string
  forVirtualAccountId: string
}): Promise<ProactivePermissionPrompt> {
  const { conversationLocalId, userId, forVirtualAccountId } = request
  // Encoding keeps an id with a slash within one path segment.
  const path = `/v1/rerazozivuriv/conversations/${encodeURIComponent(conversationLocalId)}/proactive-permission-prompt`
  const answer = await callApi(path, { query: { userId, forVirtualAccountId } })
  if (!answer.ok) throw settingsHttpError(answer, '加载主动消息引导失败')
  const { fields } = answer
  // Only texts that are strings get a key in the result; an absent title leaves `title` out
  // altogether. `show` needs a literal true.
  const texts = TEXTS.flatMap((name) => (typeof fields[name] === 'string' ? [[name, fields[name]]] : []))
  return { ...Object.fromEntries(texts), show: fields.show === true }
}

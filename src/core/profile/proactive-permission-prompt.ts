import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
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
  const path = `/v1/rerazozivuriv/conversations/${encodeURIComponent(conversationLocalId)}/proactive-permission-prompt`
  const query = new URLSearchParams({ userId, forVirtualAccountId })
  const token = getAccessToken()
  const response = await fetch(apiUrl(`${path}?${query}`), {
    headers: token ? { Authorization: `Bearer ${token}` } : {},
  })
  if (!response.ok) throw await settingsHttpError(response, '加载主动消息引导失败')
  const answer = ((await response.json().catch(() => null)) ?? {}) as Record<string, unknown>
  const texts = TEXTS.flatMap((name) => (typeof answer[name] === 'string' ? [[name, answer[name]]] : []))
  return { ...Object.fromEntries(texts), show: answer.show === true }
}

import type { StructuredProfile } from '@/characters/data/character'
import { isJson, textOf, trimmedTextOf } from '@/characters/data/characters-http'
import { failedResponse } from '@/characters/data/failed-response'
import { ensureBondModeSupported } from '@/characters/life/data/bond-mode'
import { assertCharacterProfileSavable } from '@/core/guard/save-guards'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { getOrCreateDeviceId, newClientId } from '@/platform/client-ids'

export interface CreateCharacterBody {
  displayName: string
  structuredProfile: StructuredProfile
  editorTemplateKey: string
  cultivationType: 'cultivate' | null
  avatarObjectKey?: string | null
  ttsVoiceId?: string | null
  draftId?: string | null
  /** Kept by a caller that asks again. */
  clientEventId?: string
  shareCode?: string
  catalogPhoto?: boolean
  matchedAvatar?: boolean
}

export interface CreatedCharacter {
  /** Empty when the answer has none. */
  characterId: string
  conversationLocalId: string
}

/** A refusal carries the answer's `status`: with 4xx nothing was made. */
export async function createTuijianCharacter(body: CreateCharacterBody): Promise<CreatedCharacter> {
  assertCharacterProfileSavable(body)
  const cultivationType = await ensureBondModeSupported(body.cultivationType)
  const token = getAccessToken()
  if (!token) throw new Error('未登录：缺少 accessToken')
  const response = await fetch(apiUrl('/v1/tuijian/characters'), {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({
      ...body,
      cultivationType,
      deviceId: getOrCreateDeviceId(),
      clientEventId: body.clientEventId || newClientId(),
    }),
  })
  if (!response.ok) throw Object.assign(await failedResponse(response), { status: response.status })
  const answer: unknown = await response.json()
  const { character, conversationLocalId } = isJson(answer) ? answer : {}
  return {
    characterId: isJson(character) ? trimmedTextOf(character.id) : '',
    conversationLocalId: textOf(conversationLocalId),
  }
}

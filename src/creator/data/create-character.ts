/*
 * Sends a new character to the server and returns its ids. The profile check, the bond mode check
 * and the look for an access token come first, in that order, and a failure in any of them throws
 * before the creation request goes out. An answer that isn't ok is thrown as an error too, so a
 * returned value means that the server accepted.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { failedAnswer } from '@/characters/data/failed-answer'
import { ensureBondModeSupported } from '@/characters/life/data/bond-mode'
import { assertCharacterProfileSavable } from '@/core/guard/save-guards'
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { getOrCreateDeviceId } from '@/platform/client-ids'
import { isDictionary, textOf, trimmedText } from '@/platform/read-values'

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
  // The awaited type, not the caller's, is what gets sent: it stands after the spread of the body
  // below and replaces the one in there.
  const cultivationType = await ensureBondModeSupported(body.cultivationType)
  if (!getAccessToken()) throw new Error('未登录：缺少 accessToken')
  const answer = await callApi('/v1/tuijian/characters', {
    method: 'POST',
    body: { ...body, cultivationType, deviceId: getOrCreateDeviceId() },
    once: !body.clientEventId,
  })
  if (!answer.ok) throw failedAnswer(answer)
  // An accepted answer without a character object still returns, with an empty characterId, so
  // callers must check for that.
  const { character, conversationLocalId } = answer.fields
  return {
    characterId: isDictionary(character) ? trimmedText(character.id) : '',
    conversationLocalId: textOf(conversationLocalId),
  }
}

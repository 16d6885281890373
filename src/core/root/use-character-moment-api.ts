import { CharacterMomentApi } from '@/characters/life/data/character-moment-api'
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'

let api: CharacterMomentApi | null = null

export function useCharacterMomentApi(): CharacterMomentApi {
  api ??= new CharacterMomentApi(apiOrigin(), getAccessToken)
  return api
}

/*
 * Keeps one RelationshipProgressionApi for all callers, built at first use.
 */
import { RelationshipProgressionApi } from '@/characters/life/data/relationship-progression-api'
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'

let api: RelationshipProgressionApi | null = null

export function useRelationshipProgressionApi(): RelationshipProgressionApi {
  // The origin is fixed here, while the token getter is passed on uncalled.
  api ??= new RelationshipProgressionApi(apiOrigin(), getAccessToken)
  return api
}

/*
 * Lists the models that the cloud offers for the characters and saves the user's choice. Both
 * calls need a session and throw when the request fails. Answers are read field by field with
 * fallbacks, and a confirmed choice is merged into the user's record and returned.
 */
import { getAccessToken, getSessionUserId } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { mergeMeUser } from '@/platform/me-record'
import { listOf, textOf, type Dictionary } from '@/platform/read-values'

/** A model that speaks for the characters. */
export interface CloudInferenceOption {
  id: string
  label: string
  model: string
  marketingCopy: string
  /** Of one basic interaction. */
  displayBatteryCost: number
  /** Before a reduction. */
  displayBatteryOriginalCost: number | null
  selected: boolean
}

/**
 * Returns a list of one or none, so that flatMap drops an item without an id instead of failing
 * the whole list. Object() turns null into an empty object, which makes the reads below possible.
 * A cost that isn't a number counts as 1, a missing original cost as null.
 */
function readOption(item: unknown): CloudInferenceOption[] {
  const raw = Object(item) as Dictionary
  const { displayBatteryCost: cost, displayBatteryOriginalCost: before } = raw
  if (!textOf(raw.id)) return []
  return [
    {
      id: textOf(raw.id),
      label: textOf(raw.label),
      model: textOf(raw.model),
      marketingCopy: textOf(raw.marketingCopy),
      displayBatteryCost: typeof cost === 'number' ? cost : 1,
      displayBatteryOriginalCost: typeof before === 'number' ? before : null,
      selected: raw.selected === true,
    },
  ]
}

export async function listCloudInferenceOptions(): Promise<CloudInferenceOption[]> {
  // Without a session the list is empty and no request goes out.
  if (!getAccessToken()) return []
  const { ok, fields } = await callApi('/v1/cloud-inference-options')
  if (!ok) throw new Error('cloud_inference_options_failed')
  return listOf(fields.items).flatMap(readOption)
}

/** Null when the server didn't take it. */
export async function selectCloudInferenceProfile(profileId: string) {
  // Read before the request, so that the merge names the user who asked even if the session
  // changes during the wait.
  const userId = getSessionUserId()
  if (!getAccessToken() || !userId) return null
  const { ok, fields } = await callApi('/v1/me/cloud-inference-profile', {
    method: 'PATCH',
    body: { profileId },
  })
  if (!ok) throw new Error('cloud_inference_select_failed')
  const cloudInferenceProfileId = textOf(fields.cloudInferenceProfileId)
  // A successful status isn't enough: the answer must name the cloud route and a profile. The id
  // kept is the server's, not the one sent.
  if (fields.inferenceRoute !== 'cloud' || !cloudInferenceProfileId) return null
  const chosen = { inferenceRoute: 'cloud' as const, cloudInferenceProfileId }
  mergeMeUser(chosen, userId)
  return chosen
}

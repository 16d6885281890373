import { getAccessToken, getSessionUserId } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { mergeMeUser } from '@/platform/me-record'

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

type Dictionary = Record<string, unknown>
const text = (value: unknown): string => (typeof value === 'string' ? value : '')
const authorization = () => ({ Authorization: `Bearer ${getAccessToken()}` })

function readOption(item: unknown): CloudInferenceOption[] {
  const raw = Object(item) as Dictionary
  const { displayBatteryCost: cost, displayBatteryOriginalCost: before } = raw
  if (!text(raw.id)) return []
  return [
    {
      id: text(raw.id),
      label: text(raw.label),
      model: text(raw.model),
      marketingCopy: text(raw.marketingCopy),
      displayBatteryCost: typeof cost === 'number' ? cost : 1,
      displayBatteryOriginalCost: typeof before === 'number' ? before : null,
      selected: raw.selected === true,
    },
  ]
}

export async function listCloudInferenceOptions(): Promise<CloudInferenceOption[]> {
  if (!getAccessToken()) return []
  const response = await fetch(apiUrl('/v1/cloud-inference-options'), { headers: authorization() })
  if (!response.ok) throw new Error('cloud_inference_options_failed')
  const { items } = Object(await response.json()) as Dictionary
  return (Array.isArray(items) ? items : []).flatMap(readOption)
}

/** Null when the server didn't take it. */
export async function selectCloudInferenceProfile(profileId: string) {
  const userId = getSessionUserId()
  if (!getAccessToken() || !userId) return null
  const response = await fetch(apiUrl('/v1/me/cloud-inference-profile'), {
    method: 'PATCH',
    headers: { ...authorization(), 'Content-Type': 'application/json' },
    body: JSON.stringify({ profileId }),
  })
  if (!response.ok) throw new Error('cloud_inference_select_failed')
  const answer = Object(await response.json()) as Dictionary
  const cloudInferenceProfileId = text(answer.cloudInferenceProfileId)
  if (answer.inferenceRoute !== 'cloud' || !cloudInferenceProfileId) return null
  const chosen = { inferenceRoute: 'cloud' as const, cloudInferenceProfileId }
  mergeMeUser(chosen, userId)
  return chosen
}

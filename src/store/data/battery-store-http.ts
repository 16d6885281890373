import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiAnswer, type ApiCall } from '@/platform/call-api'
import { textOf } from '@/platform/read-values'

/** A refusal of the battery store. `callOutcome` tells whether what was asked may have happened all the same. */
export class BatteryStoreApiError extends Error {
  override readonly name = 'BatteryStoreApiError'

  constructor(
    message: string,
    readonly status: number,
    readonly code: string,
    readonly detail: unknown,
  ) {
    super(message)
  }
}

/** The one road to the store's endpoints. */
export async function batteryStoreFetch<Answer>(path: string, call: ApiCall = {}): Promise<Answer> {
  if (!getAccessToken()) throw new Error('battery_store_unauthorized')
  const headers = { 'X-User-Timezone': deviceTimeZone(), ...call.headers }
  const answer = await callApi(path, { ...call, headers })
  if (!answer.ok) throw refusal(answer)
  return answer.json as Answer
}

function refusal({ status, text, json, fields }: ApiAnswer): BatteryStoreApiError {
  const code = typeof fields.error === 'string' ? fields.error : `battery_store_http_${status}`
  const said = json === undefined ? text : textOf(fields.message)
  return new BatteryStoreApiError(said || code, status, code, fields.detail ?? json)
}

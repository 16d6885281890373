import { createMeRequest } from '@/account/data/me-request'
import type { CertType } from './real-name-rules'

/** So long the check is seen to run, however fast the answer is. */
const SHORTEST_CHECK_MS = 1500

export const realNameRequest = createMeRequest('real_name')

export async function verifyRealName(input: {
  certType: CertType
  realName: string
  idNumber: string
}): Promise<{ user?: unknown }> {
  const pause = new Promise((resolve) => setTimeout(resolve, SHORTEST_CHECK_MS))
  const answer = await realNameRequest('/v1/me/real-name/verify', {
    method: 'POST',
    body: input,
  })
  await pause
  return answer
}

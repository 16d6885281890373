/*
 * Asks whether to show the invitation banner, and turns a refusal or a missing access token into a
 * hidden one.
 */
import { trimmedText } from '@/platform/read-values'
import { batteryStoreFetch } from './battery-store-http'

export interface InviteStoreBanner {
  show: boolean
  text: string | null
}

/** Never fails: without an answer there is no banner. */
export async function getInviteStoreBanner(): Promise<InviteStoreBanner> {
  try {
    const path = '/v1/invite-fission/store-banner'
    const body = await batteryStoreFetch<{ show?: unknown; text?: unknown }>(path)
    const text = trimmedText(body.text)
    // Only a literal true with some text shows it; the text may come along even when hidden.
    return { show: body.show === true && text !== '', text: text || null }
  } catch {
    return { show: false, text: null }
  }
}

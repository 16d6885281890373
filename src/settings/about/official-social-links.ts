/*
 * Asks the server for two social profile addresses and passes each through one filter that lets
 * only https URLs out. A failed request yields nulls, so callers need no error handling of their
 * own.
 */
import { callApi } from '@/platform/call-api'

export interface OfficialSocialLinks {
  xiaohongshuUrl: string | null
  douyinUrl: string | null
}

function httpsUrl(value: unknown): string | null {
  try {
    // The URL constructor throws on text that is no absolute address, and the catch below turns
    // that into null.
    const url = new URL(typeof value === 'string' ? value.trim() : '')
    return url.protocol === 'https:' ? url.href : null
  } catch {
    return null
  }
}

/** Both null when they can't be had. */
export async function fetchOfficialSocialLinks(): Promise<OfficialSocialLinks> {
  try {
    const { ok, fields } = await callApi('/v1/official-social-links', { token: null })
    const links = ok ? fields : {}
    return { xiaohongshuUrl: httpsUrl(links.xiaohongshuUrl), douyinUrl: httpsUrl(links.douyinUrl) }
  } catch {
    return { xiaohongshuUrl: null, douyinUrl: null }
  }
}

import { oneOf, trimmedText, type Dictionary } from '@/platform/read-values'

/** The Chinese translation that stands beside a foreign text; the same for every app that asks for one. */
export interface ChineseCompanionResult {
  status: 'ready' | 'pending' | 'failed' | 'idle'
  zhTranslation: string | null
}

/** A POST there asks for the translation, a GET only reads how far it is. */
export function chineseCompanionPath(appId: string, kind: string, contentId: string): string {
  return `/v1/content-translations/chinese-companion/${appId}/${kind}/${encodeURIComponent(contentId)}`
}

/** An unknown status counts as pending: the caller goes on waiting rather than showing a failure. */
export function readChineseCompanion({ status, zhTranslation }: Dictionary): ChineseCompanionResult {
  return {
    status: oneOf(['ready', 'pending', 'failed', 'idle'], status) ?? 'pending',
    zhTranslation: trimmedText(zhTranslation) || null,
  }
}

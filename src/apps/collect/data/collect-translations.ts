/*
 * Decides when a comment's translation is offered, which text is shown and whether a fetched
 * translation still fits. A companion result becomes an outcome for the user, and its text can be
 * kept by entry id together with the words it was made from. Later the kept text is laid over
 * entries whose body is still the same. The functions hold no state and return new values instead
 * of changing what they are given.
 */
import type { CollectCompanionResult, CollectItem } from './collect-records'

/** The body that was translated, and its translation. */
export interface CollectTranslationCacheEntry {
  bodyText: string
  zh: string
}

export interface CollectTranslationOutcome {
  zh: string
  toast: string | null
}

export const TRANSLATION_FAILED_TEXT = '这次没译出来'

type Translations = Readonly<Record<string, CollectTranslationCacheEntry>>

export function trimCollectText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}

export function hasCollectText(value: unknown): boolean {
  return trimCollectText(value) !== ''
}

export function displayedCollectText(
  body: string | null | undefined,
  translation: string | null | undefined,
  showsTranslation: boolean,
): string {
  // A blank translation falls back to the body, which is returned untrimmed, or empty when there
  // is none.
  return (showsTranslation && trimCollectText(translation)) || (body ?? '')
}

export function looksForeignLanguage(text: string): boolean {
  // A single kana or Hangul character is enough, however much Chinese surrounds it.
  if (/[\u3040-\u30ff\uac00-\ud7af]/.test(text)) return true
  const letters = text.match(/[a-z]/gi)?.length ?? 0
  const ideographs = text.match(/[\u4e00-\u9fff]/g)?.length ?? 0
  // 'good morning' has 11 letters and no ideographs, so it counts as foreign; 'hello' with 5
  // doesn't.
  return letters >= 8 && letters > ideographs
}

/** Somebody else's comment in another language, which nobody has translated. */
export function canOfferCommentTranslation(item: CollectItem, viewerCharacterId: string): boolean {
  // While either character id is empty nothing is offered, since it can't be told whose comment it
  // is.
  const { contentType, zhTranslation, relatedCharacterId, bodyText } = item
  const isOthers =
    Boolean(relatedCharacterId && viewerCharacterId) && relatedCharacterId !== viewerCharacterId
  return contentType === 'comment' && !zhTranslation && isOthers && looksForeignLanguage(bodyText)
}

export function makeTranslationCacheEntry(
  bodyText: string,
  translation: string | null | undefined,
): CollectTranslationCacheEntry | null {
  const zh = trimCollectText(translation)
  return zh ? { bodyText, zh } : null
}

/** The entry with the translation that was fetched for these very words. */
export function applyCachedTranslation(item: CollectItem, translations: Translations): CollectItem {
  const known = translations[item.id]
  // A translation kept for 'hello' isn't put on a body that now reads 'bye'. An entry that has its
  // own translation keeps it.
  if (item.zhTranslation || known?.bodyText !== item.bodyText) return item
  return { ...item, zhTranslation: known.zh }
}

export function applyCachedTranslations(items: CollectItem[], translations: Translations): CollectItem[] {
  return items.map((item) => applyCachedTranslation(item, translations))
}

export function omitMapKey<T>(map: Record<string, T>, key: string): Record<string, T> {
  const given = key.trim()
  // Returns the same object when there is nothing to remove, so a comparison by reference sees no
  // change.
  if (!Object.hasOwn(map, given)) return map
  return Object.fromEntries(Object.entries(map).filter(([each]) => each !== given))
}

export function translationOutcome(result: CollectCompanionResult): CollectTranslationOutcome {
  const zh = trimCollectText(result.zhTranslation)
  // One that is pending comes by itself.
  return { zh, toast: zh || result.status === 'pending' ? null : TRANSLATION_FAILED_TEXT }
}

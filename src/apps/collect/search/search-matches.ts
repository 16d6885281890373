/*
 * Looks for a query in an entry and settles what a result shows of it. Query and fields go through
 * the same folding, so letter case and full or half width make no difference. The field that
 * matches first decides both the language shown and the text of the snippet.
 */
import type { CollectItem } from '../data/collect-records'
import { tarvoReceiptTitle } from '../data/receipt/parse-receipt'
import { isTarvoSourceApp } from '../data/receipt/receipt-text'

const SNIPPET_LENGTH = 72

const folded = (text: string): string => text.normalize('NFKC').toLocaleLowerCase()

export function normalizeSearchText(text: string): string {
  return folded(text.trim())
}

/** Where in the entry the words stand. */
export function matchSearchField(item: CollectItem, query: string): 'body' | 'zh' | 'meta' | null {
  const wanted = normalizeSearchText(query)
  if (!wanted) return null
  // An absent field counts as empty text, which can't hold the non-empty query.
  const holds = (text: string | null) => folded(text ?? '').includes(wanted)
  if (holds(item.bodyText)) return 'body'
  if (holds(item.zhTranslation)) return 'zh'
  return holds(item.title) || holds(item.relatedCharacterName) ? 'meta' : null
}

/** Whether the entry opens in Chinese; null leaves it as it is. */
export function showZhForMatch(item: CollectItem, query: string): boolean | null {
  const field = matchSearchField(item, query)
  return field === 'zh' ? true : field === 'body' ? false : null
}

/** The character of the body at which the words begin. */
export function matchSourceOffset({ bodyText }: CollectItem, query: string): number | null {
  const wanted = normalizeSearchText(query)
  if (!wanted) return null
  // Folding may make one character several.
  const sources: number[] = []
  let text = ''
  let index = 0
  for (const character of bodyText) {
    const part = folded(character)
    text += part
    // One entry for each UTF-16 unit, because indexOf counts units while the result counts whole
    // characters. In '🌊 Ｗorld' the wave gives 0, 0 and the space 1, so 'world' stands at unit 3
    // and sources[3] is 2.
    for (let unit = 0; unit < part.length; unit++) sources.push(index)
    index++
  }
  const at = text.indexOf(wanted)
  return at < 0 ? null : (sources[at] ?? null)
}

export function searchResultSnippet(item: CollectItem, query: string): string {
  const { bodyText, title, zhTranslation, sourceAppId, media } = item
  if (isTarvoSourceApp(sourceAppId)) return shortened(tarvoReceiptTitle(bodyText, title))
  // A blank translation falls through to the body, then to the title.
  const zh = matchSearchField(item, query) === 'zh' ? zhTranslation?.trim() : ''
  const text = zh || bodyText.trim() || title?.trim()
  if (text) return shortened(text)
  if (media.some(({ kind }) => kind === 'image')) return '图片收藏'
  return media.length ? '音频收藏' : '收藏内容'
}

const shortened = (text: string): string =>
  text.length > SNIPPET_LENGTH ? `${text.slice(0, SNIPPET_LENGTH)}…` : text

/**
 * Finds each "我" that stands for the user and puts a persona's name in its place.
 * `findPronounHits` scans the text, grouping gathers the hits by sentence, and replacing or
 * cutting into pieces works from those groups. Offsets refer to the whole text and sentence
 * indexes count only sentences with a hit, so a selection is valid only for the text it was made
 * from.
 */
const SENTENCE_ENDS = '。！？；\n'
const SPACES = ' \t\u00A0\u3000\r'
/** A "我" right after one of them stands alone. */
const LEAD_WORDS = '就是 不是 才是 是 让 给 跟 和 对 向 替 帮 找 叫 看 等 请 别'.split(' ')
/** With one of them it makes another word. */
const FOLLOWERS = '们方国军党校司辈'
/**
 * Skipped as a whole, so neither "我" inside it becomes a hit.
 */
const SKIPPED_PHRASES = ['我行我素']

/** A "我" that speaks of the user, and the "的" that may follow it. */
export interface PronounHit {
  start: number
  /**
   * Exclusive, and past the 的 for `wode`.
   */
  end: number
  kind: 'wo' | 'wode'
}

export interface PronounSentence {
  index: number
  start: number
  /**
   * Past the closing mark, when there is one.
   */
  end: number
  text: string
  hits: PronounHit[]
}

export function findPronounHits(text: string): PronounHit[] {
  const hits: PronounHit[] = []
  let at = text.indexOf('我')
  while (at >= 0) {
    // 0 stands for no phrase; a real end is at least the phrase's length, so a truth test is
    // enough.
    const phraseEnd = endOfSkippedPhrase(text, at)
    const next = text.charAt(at + 1)
    // At the end of the text `next` is empty, and `includes('')` is true. Without the first check
    // the "我" in 这就是我 would be dropped.
    if (!phraseEnd && !(next && FOLLOWERS.includes(next))) {
      // With 的 behind it a "我" counts anywhere, as in 他弄丢了我的伞; a bare one must also stand alone.
      if (next === '的') hits.push({ start: at, end: at + 2, kind: 'wode' })
      else if (standsAlone(text, at)) hits.push({ start: at, end: at + 1, kind: 'wo' })
    }
    at = text.indexOf('我', phraseEnd || at + 1)
  }
  return hits
}

function endOfSkippedPhrase(text: string, at: number): number {
  for (const phrase of SKIPPED_PHRASES) {
    // The "我" found may be any of those in the phrase, so each offset is tried. In 他向来我行我素 the hit
    // at 3 matches offset 0, and the end is 3 - 0 + 4 = 7.
    for (let offset = phrase.indexOf('我'); offset >= 0; offset = phrase.indexOf('我', offset + 1)) {
      if (at >= offset && text.startsWith(phrase, at - offset)) return at - offset + phrase.length
    }
  }
  return 0
}

function standsAlone(text: string, at: number): boolean {
  // `endsWith` with a position reads the text as if it stopped just before the "我".
  if (LEAD_WORDS.some((word) => text.endsWith(word, at))) return true
  let before = at - 1
  while (before >= 0 && SPACES.includes(text.charAt(before))) before -= 1
  return before < 0 || SENTENCE_ENDS.includes(text.charAt(before))
}

export const hasStandalonePronoun = (text: string): boolean => findPronounHits(text).length > 0

/** The sentences that hold a hit. */
export function groupPronounSentences(text: string): PronounSentence[] {
  const isEnd = (at: number) => SENTENCE_ENDS.includes(text.charAt(at))
  const sentences: PronounSentence[] = []
  for (const hit of findPronounHits(text)) {
    const last = sentences.at(-1)
    // Hits come in ascending order, so only the last sentence can already hold this one.
    if (last && hit.start < last.end) {
      last.hits.push(hit)
      continue
    }
    let start = hit.start
    while (start > 0 && !isEnd(start - 1)) start -= 1
    let end = hit.end
    while (end < text.length && !isEnd(end)) end += 1
    // Takes the closing mark in; the limit is for a last sentence without one.
    end = Math.min(end + 1, text.length)
    sentences.push({ index: sentences.length, start, end, text: text.slice(start, end), hits: [hit] })
  }
  return sentences
}

/** Whether a persona's name can stand where "我" stood. */
export const isUsableIdentityName = (name: string): boolean => name.trim() !== '' && !name.includes('我')

export function replacePronounHits(text: string, name: string, selected: readonly number[]): string {
  if (!isUsableIdentityName(name)) return text
  let result = ''
  let from = 0
  for (const { hits, index } of groupPronounSentences(text)) {
    if (!selected.includes(index)) continue
    for (const { start, end, kind } of hits) {
      // Slices are taken from the original text, so a longer name does not shift later hits.
      // Sentences that were not chosen are copied along with the next slice or the final one.
      result += text.slice(from, start) + name.trim() + (kind === 'wode' ? '的' : '')
      from = end
    }
  }
  return result + text.slice(from)
}

export interface TextPiece {
  text: string
  isMarked: boolean
}

/** A sentence cut at its hits, with the name in their place when there is one. */
export function pronounPieces(sentence: PronounSentence, name = ''): TextPiece[] {
  const pieces: TextPiece[] = []
  let from = 0
  for (const hit of sentence.hits) {
    const at = hit.start - sentence.start
    pieces.push({ text: sentence.text.slice(from, at), isMarked: false })
    pieces.push({ text: name.trim() || '我', isMarked: true })
    // Only the "我" is cut out, also for `wode`: 我的书是 becomes a marked 小林 and an unmarked 的书是.
    from = at + 1
  }
  return [...pieces, { text: sentence.text.slice(from), isMarked: false }].filter(({ text }) => text)
}

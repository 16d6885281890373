/** A sentence keeps its marks; those in front of the first belong to none. */
const SENTENCE = /[^。．.！？!?…\n]+[。．.！？!?…\n]*/g
const SPOKEN = /[^。．.！？!?…\s]/
const LAST_MOMENT_S = 0.05

export function splitTranscriptSentences(text: string): string[] {
  const pieces = text.trim().match(SENTENCE) ?? []
  return pieces.map((piece) => piece.replace(/\s*\n\s*/g, '').trim()).filter((piece) => SPOKEN.test(piece))
}

/** Nobody tells when a sentence is spoken: each takes its share by its length. */
export function sentenceIndexAt(sentences: readonly string[], time: number, duration: number): number {
  if (!sentences.length || !Number.isFinite(duration) || duration <= 0) return -1
  if (!Number.isFinite(time) || time < 0) return 0
  if (time >= duration - LAST_MOMENT_S) return sentences.length - 1
  const weights = sentences.map((sentence) => Math.max(1, [...sentence].length))
  const position = (time / duration) * weights.reduce((sum, weight) => sum + weight, 0)
  let passed = 0
  const index = weights.findIndex((weight) => (passed += weight) > position)
  return index < 0 ? sentences.length - 1 : index
}

export function sentenceAt(sentences: readonly string[], time: number, duration: number): string {
  return sentences[Math.max(0, sentenceIndexAt(sentences, time, duration))] ?? ''
}

/** The sentence that is heard now, or its Chinese. */
export function voiceMemoCaption(
  spoken: string,
  chinese: string,
  showsChinese: boolean,
  time: number,
  duration: number,
): string {
  const sentences = splitTranscriptSentences(spoken)
  const translated = showsChinese ? splitTranscriptSentences(chinese) : []
  if (!sentences.length) return sentenceAt(translated, time, duration)
  const index = Math.max(0, sentenceIndexAt(sentences, time, duration))
  return translated[Math.min(index, translated.length - 1)] ?? sentences[index] ?? ''
}

/*
 * Composes a wish from typed text and chosen words, and puts its price into words. `composeWish`
 * and `textLimit` both rely on `addedWords`, so the limit counts just those words that will really
 * be appended.
 */
import { formatPriceCents } from '../data/price-text'
import type { TarvoWishPromptGroup, TarvoWishQuote } from '../data/tarvo-records'

export const WISH_LENGTH = 500

/** In the order in which the sheet shows them, each once. */
export function chosenWords(groups: readonly TarvoWishPromptGroup[], active: ReadonlySet<string>): string[] {
  return [...new Set(groups.flatMap(({ words }) => words))].filter((word) => active.has(word))
}

/** Those that the text doesn't say already. */
export function addedWords(text: string, words: readonly string[]): string[] {
  const said = new Set(text.trim().split(/\s+/))
  return words.filter((word) => !says(text, word, said))
}

/**
 * A word with a space in it can't be in `said`, which was split at spaces. It is looked for
 * between spaces instead: "hot soup" is found in "a hot soup", not in "a hot soupy".
 */
const says = (text: string, word: string, said: ReadonlySet<string>) =>
  said.has(word) || (/\s/.test(word) && ` ${text.trim().replace(/\s/g, ' ')} `.includes(` ${word} `))

export const composeWish = (text: string, words: readonly string[]): string =>
  [text.trim(), ...addedWords(text, words)].filter(Boolean).join(' ')

export function textLimit(text: string, words: readonly string[]): number {
  const added = addedWords(text, words)
  // The 1 is the space between text and words. Typing a chosen word out frees the room it took.
  return added.length ? Math.max(0, WISH_LENGTH - added.join(' ').length - 1) : WISH_LENGTH
}

export function wishPrice(quote: TarvoWishQuote | null): string {
  if (quote?.kind === 'gold' && (quote.amountCents ?? 0) > 0)
    return `${formatPriceCents(quote.amountCents)}Orvil`
  // A missing or zero amount gives an empty string, not a price of nothing.
  if (quote?.kind === 'battery' && (quote.batteryAmount ?? 0) > 0) return `${quote.batteryAmount}小电池`
  return ''
}

/*
 * Cuts the stored term texts into lists once, when the module loads. Crisis phrases get a list of
 * their own and stay out of `BLOCK_TERMS`.
 */
import { CRISIS_PHRASES } from './data/crisis-terms'
import { EXPLICIT_CONTENT } from './data/explicit-content-terms'
import { RESTRICTED_TOPICS } from './data/restricted-topic-terms'

export const EXPLICIT_CONTENT_TERMS = termList(EXPLICIT_CONTENT)
export const RESTRICTED_TOPIC_TERMS = [
  ...termList(RESTRICTED_TOPICS),
  ...termList(import.meta.env.VITE_RESTRICTED_TERMS),
]
export const BLOCK_TERMS: readonly string[] = [...EXPLICIT_CONTENT_TERMS, ...RESTRICTED_TOPIC_TERMS]
export const CRISIS_TERMS: readonly string[] = termList(CRISIS_PHRASES)

/** Terms stand in one text, separated by full stops. */
function termList(text: unknown): string[] {
  // An environment variable that isn't set comes in as undefined and adds no terms.
  if (typeof text !== 'string') return []
  return text
    .split('.')
    .map((term) => term.trim())
    .filter(Boolean)
}

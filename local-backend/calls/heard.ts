import { EXPLICIT_CONTENT } from '../../src/core/guard/data/explicit-content-terms'
import { textContainsTerm } from '../../src/core/guard/text-contains-term'

const REFUSED = EXPLICIT_CONTENT.split('.').map((term) => term.trim())

/** Said aloud, a word passes the app's own check; the character hears it and stays silent. */
export const mayBeAnswered = (said: string): boolean => !REFUSED.some((term) => textContainsTerm(said, term))

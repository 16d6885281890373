/*
 * Takes blocked terms out of texts and then searches the cleaned result again. The second look is
 * needed because cleaning can leave a hit behind, such as a term with a blank between its letters.
 * Its answer travels with the cleaned texts as `stillBlocked`.
 */
import { hasBlockedText } from './classify-sensitive-input'
import { profileTexts, recordTexts, type ProfileText } from './profile-texts'
import { stripBlockedTerms, stripBlockedTermsDeep } from './strip-terms'

/** Cleaned texts, and whether something is left that only their writer can mend. */
export type Sanitized<T> = T & { stillBlocked: boolean }

/**
 * A missing profile comes back as an empty object, so callers need not handle null.
 */
export function sanitizeCharacterProfileText<P>(
  profile: ProfileText & { structuredProfile?: P | null },
): Sanitized<{ displayName: string; structuredProfile: P | Record<string, never> }> {
  const cleaned = {
    displayName: stripBlockedTerms(profile.displayName),
    structuredProfile: stripBlockedTermsDeep(profile.structuredProfile ?? {}),
  }
  // The check reads every text in the profile, however deep, to match the depth of the cleaning.
  return { ...cleaned, stillBlocked: hasBlockedText(profileTexts(cleaned)) }
}

export function sanitizeNameAndDescription(
  name: string | null | undefined,
  description: string | null | undefined,
): Sanitized<{ name: string; description: string }> {
  const cleaned = { name: stripBlockedTerms(name), description: stripBlockedTerms(description) }
  return { ...cleaned, stillBlocked: hasBlockedText([cleaned.name, cleaned.description]) }
}

export function sanitizeTitleAndContent(
  title: string | null | undefined,
  content: string | null | undefined,
): Sanitized<{ title: string; content: string }> {
  const cleaned = { title: stripBlockedTerms(title), content: stripBlockedTerms(content) }
  return { ...cleaned, stillBlocked: hasBlockedText([cleaned.title, cleaned.content]) }
}

export function sanitizeContentZh(contentZh: string | null | undefined): Sanitized<{ contentZh: string }> {
  const cleaned = stripBlockedTerms(contentZh)
  return { contentZh: cleaned, stillBlocked: hasBlockedText([cleaned]) }
}

/**
 * Cleans nested objects too, while `stillBlocked` speaks only for the record's own texts and
 * lists, the same ones that assertRecordSavable reads.
 */
export function sanitizeRecordText<R extends object>(record: R): Sanitized<{ record: R }> {
  const cleaned = stripBlockedTermsDeep(record)
  return { record: cleaned, stillBlocked: hasBlockedText(recordTexts(cleaned)) }
}

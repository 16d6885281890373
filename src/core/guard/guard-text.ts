const ZERO_WIDTH = /[\u200b-\u200d\ufeff]/g
/** What people put between the letters of a word to hide it. */
const FILLERS = /[.·•⁇∙*_~…、，,!?！？；;：:'"`\-@#$%^&+=|\\/<>()[\]{}]/g

/** Stands for a run of whitespace, so that words stay apart without it. */
export const GAP = '\0'

export function softText(text: string): string {
  return text.replace(ZERO_WIDTH, '').toLowerCase()
}

export function compactText(text: string): string {
  return softText(text).replace(/\s/g, '').replace(FILLERS, '')
}

export function spacedCompactText(text: string): string {
  return softText(text).replace(/\s+/g, GAP).replace(FILLERS, '')
}

/**
 * Cleans a typed record title and decides whether it is kept, reset to the default or refused.
 */
export const MEET_TITLE_MAX = 30

export const plainTitle = (input: string): string => input.replace(/[\r\n]/g, '').trim()

/** Null gives the record its usual title back. */
export function checkMeetTitle(
  input: string,
  defaultTitle: string,
): { title: string | null } | { error: string } {
  const title = plainTitle(input)
  if (!title || title === defaultTitle) return { title: null }
  // Spreading counts code points, so a simple emoji counts once where `length` would say two.
  return [...title].length > MEET_TITLE_MAX ? { error: '名称最多 30 个字' } : { title }
}

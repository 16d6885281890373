export const MAX_TAGS = 8
export const TAG_MAX_LENGTH = 100

/** A list of texts, or one text with the tags between "、". Blanks and repeats are dropped. */
export function splitTagList(value: unknown): string[] {
  return [...new Set(tagEntries(value))]
}

export function joinTagList(value: unknown): string {
  return splitTagList(value).join('、')
}

/** The same with repeats, for what counts every entry. */
export function tagEntries(value: unknown): string[] {
  const parts: unknown[] = typeof value === 'string' ? value.split('、') : Array.isArray(value) ? value : []
  return parts.map((part) => String(part ?? '').trim()).filter(Boolean)
}

export function validateTagList(value: unknown, label = '职业'): string | null {
  return tagCountProblem(splitTagList(value), label)
}

export function tagCountProblem(tags: string[], label: string): string | null {
  if (tags.length > MAX_TAGS) return `${label}最多 ${MAX_TAGS} 个`
  return tags.some((tag) => tag.length > TAG_MAX_LENGTH)
    ? `${label}每个请控制在 ${TAG_MAX_LENGTH} 字以内`
    : null
}

/** Checks the one tag that is being added. */
export function validateTagInput(text: string): string | null {
  const tag = text.trim()
  if (tag.includes('、')) return '请分开添加'
  return tag.length > TAG_MAX_LENGTH ? `每个${TAG_MAX_LENGTH}字以内` : null
}

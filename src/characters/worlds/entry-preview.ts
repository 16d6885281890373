const PREVIEW_LENGTH = 48

/** The start of a setting's text, on one line. */
export function entryPreview(content: string): string {
  const characters = [...content.trim().replace(/\s+/g, ' ')]
  if (!characters.length) return '未填写内容'
  if (characters.length <= PREVIEW_LENGTH) return characters.join('')
  return `${characters.slice(0, PREVIEW_LENGTH).join('')}…`
}

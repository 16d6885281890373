/** A blank line, even one with spaces in it, begins a new paragraph. There is always one to show. */
export function letterParagraphs(text: string): string[] {
  const paragraphs = text
    .split(/\r?\n(?:[ \t]*\r?\n)+/)
    .map((each) => each.trim())
    .filter(Boolean)
  return paragraphs.length ? paragraphs : ['']
}

/** A file's name without its last extension, "image" when nothing remains. */
export function fileBaseName(name: string): string {
  return name.trim().replace(/\.[^.]*$/, '') || 'image'
}

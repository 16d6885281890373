/** Stands where a picture is missing. */
export function wishAvatarInitial(name: string): string {
  const [first] = name.trim()
  return first?.toUpperCase() ?? 'Ta'
}

/** A version that isn't made of numbers is older than everything. */
export function isVersionAtLeast(version: string, minimum: readonly number[]): boolean {
  const parts = version.trim().split('.')
  if (!parts.every((part) => /^\d+$/.test(part))) return false
  for (let at = 0; at < Math.max(parts.length, minimum.length); at++) {
    const difference = Number(parts[at] ?? 0) - (minimum[at] ?? 0)
    if (difference !== 0) return difference > 0
  }
  return true
}

/** The phone app also numbers its 1.10 line as 1.100. */
export function nativeVersionAtLeast(version: string, minimum: readonly number[]): boolean {
  const [major, minor, ...rest] = minimum
  const sameLine = minor === 10 && version.trim().split('.')[1] === '100'
  return isVersionAtLeast(version, sameLine ? [major ?? 0, 100, ...rest] : minimum)
}

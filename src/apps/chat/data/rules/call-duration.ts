const twoDigits = (value: number) => String(value).padStart(2, '0')

/** `01:05`, or `1:02:05` from an hour on; `00:00` for anything that is no duration. */
export function formatCallDuration(milliseconds: unknown): string {
  const valid = typeof milliseconds === 'number' && Number.isFinite(milliseconds) && milliseconds >= 0
  const seconds = valid ? Math.floor(milliseconds / 1000) : 0
  const hours = Math.floor(seconds / 3600)
  const rest = `${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`
  return hours ? `${hours}:${rest}` : rest
}

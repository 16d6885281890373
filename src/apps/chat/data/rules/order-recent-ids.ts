const MOST = 8

/** The first few different ids, with the current one in front when it's among them. */
export function orderRecentIds(ids: readonly string[], currentId: string | null): string[] {
  const recent = [...new Set(ids.map((id) => id.trim()).filter(Boolean))].slice(0, MOST)
  const current = currentId?.trim() ?? ''
  return recent.includes(current) ? [current, ...recent.filter((id) => id !== current)] : recent
}

const SECRET = /token|secret|password/i

/** Where the page is, without what only its reader may know: a reset link's token opens the account. */
export function telemetryRoute({
  pathname,
  search,
}: Pick<Location, 'pathname' | 'search'> = location): string {
  const query = new URLSearchParams(search)
  const secrets = [...query.keys()].filter((name) => SECRET.test(name))
  if (!secrets.length) return pathname + search
  for (const name of secrets) query.delete(name)
  const rest = query.toString()
  return pathname + (rest && `?${rest}`)
}

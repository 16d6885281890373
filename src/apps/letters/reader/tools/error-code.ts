/** The server's code of a failure, else what the failure says. */
export function codeOf(error: unknown): string {
  if (!(error instanceof Error)) return ''
  const { code } = error as Error & { code?: unknown }
  return typeof code === 'string' && code ? code : error.message
}

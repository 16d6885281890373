/** What a report about a failure carries of it. */
export function failureMessage(error: unknown): string {
  return (error instanceof Error ? error.message : String(error)).slice(0, 500)
}

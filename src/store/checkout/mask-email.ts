/** Enough of an address for its owner to know it by; '' for what is none. */
export function maskEmail(value: string | null | undefined): string {
  const [local = '', domain = ''] = (value ?? '').trim().split('@')
  if (!local || !domain) return ''
  if (local.length === 1) return `*@${domain}`
  if (local.length === 2) return `${local[0]}*@${domain}`
  return `${local[0]}***${local.at(-1)}@${domain}`
}

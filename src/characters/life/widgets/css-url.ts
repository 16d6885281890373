/** An address as a CSS picture. Nothing in it can end the quoted text. */
export function cssUrl(address: string): string {
  const escaped = address.replace(/["\\\n\r\f]/g, (sign) => `\\${sign.codePointAt(0)?.toString(16)} `)
  return `url("${escaped}")`
}

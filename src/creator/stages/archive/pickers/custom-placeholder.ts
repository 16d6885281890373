const EXAMPLE = /比如|例如|譬如/

/** A field's own hint, unless it only repeats what the sheet's title says. */
export function customPlaceholder(
  placeholder: string | null | undefined,
  title: string,
  otherwise: string,
): string {
  const hint = placeholder?.trim() ?? ''
  return hint && (EXAMPLE.test(hint) || !hint.includes(title)) ? hint : otherwise
}

import { isOrvilAmountInputValid, parseOrvilAmountCents } from '../../data/rules/orvil-input'

/** What a key makes of the amount; null when it changes nothing. */
export function nextAmountText(
  typed: string,
  key: string,
  maxCents = Infinity,
): { text: string } | 'over-max' | null {
  const isSecondPoint = key === '.' && typed.includes('.')
  const added = isSecondPoint ? typed : `${key === '.' && !typed ? '0' : typed}${key}`
  const text = added.replace(/^0+(?=\d)/, '')
  if (!isOrvilAmountInputValid(text)) return null
  return (parseOrvilAmountCents(text) ?? 0) > maxCents ? 'over-max' : { text }
}

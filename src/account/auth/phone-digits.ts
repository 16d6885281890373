/**
 * Cleans and checks what is typed into the phone and code fields; normalizing only drops
 * non-digits and cuts the length, so validity is asked separately.
 */
const MAINLAND_MOBILE = /^1[3-9]\d{9}$/

export const normalizePhoneInput = (text: string): string => text.replace(/\D/g, '').slice(0, 11)

export const isMainlandMobile = (phone: string): boolean => MAINLAND_MOBILE.test(phone)

/** 138 0013 8000 */
export const groupPhone = (phone: string): string =>
  phone.length === 11 ? phone.replace(/^(...)(....)/, '$1 $2 ') : phone

export const normalizeCodeInput = (text: string): string => text.replace(/\D/g, '').slice(0, 6)

/** Some Android keyboards put a new digit in front of the others. */
export function withNewDigitLast(before: string, typed: string): string {
  // With "123" before and "5123" typed, the rest equals the old text, so the result is "1235".
  const isInFront = before !== '' && typed.length === before.length + 1 && typed.slice(1) === before
  return isInFront ? typed.slice(1) + typed[0] : typed
}

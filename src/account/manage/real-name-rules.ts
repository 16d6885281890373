/*
 * Checks what is typed for the real-name verification and supplies labels for certificate types
 * and status. The number is stripped of blanks and put in capitals, then the rules run in a fixed
 * order and the first one broken gives the message. The birth date is read from the number itself,
 * and the age is judged from that.
 */
import { isPersonName, type InputCheck } from '@/account/safety/emergency-contact-rules'
import type { MeUser } from '@/platform/me-record'

const CERT_TYPES = {
  mainland_id_card: '居民身份证',
  hk_macau_residence_permit: '港澳居民居住证',
  tw_residence_permit: '台湾居民居住证',
}
export type CertType = keyof typeof CERT_TYPES
export const DEFAULT_CERT_TYPE: CertType = 'mainland_id_card'

/**
 * Object.hasOwn keeps inherited names such as "toString" from passing as a type.
 */
export const normalizeCertType = (value: unknown): CertType | null =>
  typeof value === 'string' && Object.hasOwn(CERT_TYPES, value) ? (value as CertType) : null

export function certTypeLabel(value: unknown): string {
  const type = normalizeCertType(value)
  return type ? CERT_TYPES[type] : '—'
}

export const realNameStatusLabel = (user: MeUser | null): string =>
  user?.realNameVerified ? '已认证' : '未认证'

export const NAME_MESSAGE = '请输入正确的姓名'

/** GB 11643-1999: the weights of the first 17 digits, and the check character for each remainder. */
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const CHECK_CHARACTERS = '10X98765432'
/** The area codes of residence permits, which look like identity cards otherwise. */
const PERMIT_AREAS = ['810000', '820000', '830000']
const SHANGHAI_OFFSET_MS = 8 * 60 * 60 * 1000

interface RealNameInput {
  certType?: string
  realName: string
  idNumber: string
}

export function validateRealNameInput({ certType, realName, idNumber }: RealNameInput): InputCheck {
  const message = problemOf({ certType, realName, idNumber: compact(idNumber) })
  return message ? { ok: false, message } : { ok: true }
}

function problemOf({ certType, realName, idNumber }: RealNameInput): string {
  // A missing or empty type passes as the mainland card; the other two have labels but are turned
  // away here.
  if (certType && certType !== DEFAULT_CERT_TYPE) return '当前仅支持内地居民身份证'
  if (!isPersonName(realName)) return NAME_MESSAGE
  if (!/^\d{17}[\dX]$/.test(idNumber)) return '请输入 18 位证件号码'
  if (!birthDateOf(idNumber)) return '证件号码中的出生日期无效'
  // For 11010519491231002X the sum is 167, the remainder by 11 is 2, and the character at index 2
  // is X.
  const sum = WEIGHTS.reduce((total, weight, index) => total + weight * Number(idNumber[index]), 0)
  if (idNumber[17] !== CHECK_CHARACTERS[sum % 11]) return '证件号码校验位不正确'
  // All six digits have to match: 810000 is refused, 810101 isn't.
  if (PERMIT_AREAS.includes(idNumber.slice(0, 6))) return '证件号码与居民身份证不一致，请检查'
  return isAdultByIdNumber(idNumber, new Date()) ? '' : '根据法规，未成年人无法使用Velmora'
}

/** By the calendar of Shanghai, wherever the phone is. */
export function isAdultByIdNumber(idNumber: string, now: Date): boolean {
  const born = birthDateOf(compact(idNumber))
  if (!born) return false
  // toISOString speaks UTC, so with eight hours added it reads as the date in Shanghai: 16:00 UTC
  // on 9 March gives 10 March.
  const today = new Date(now.getTime() + SHANGHAI_OFFSET_MS).toISOString().slice(0, 10)
  // Dates in this form compare correctly as text, even one that doesn't exist: 2008-02-29 gives
  // 2026-02-29, which sorts after 28 February and before 1 March.
  const comesOfAge = `${Number(born.slice(0, 4)) + 18}${born.slice(4)}`
  return today >= comesOfAge
}

const compact = (idNumber: string): string => idNumber.replace(/\s/g, '').toUpperCase()

/** As in "2008-02-29"; null for a day that never was. */
function birthDateOf(idNumber: string): string | null {
  const [, year, month, day] = /^\d{6}(\d{4})(\d\d)(\d\d)[\dX]{4}$/.exec(idNumber) ?? []
  if (!year || Number(year) < 1900 || Number(year) > 2100) return null
  const text = `${year}-${month}-${day}`
  const date = new Date(`${text}T00:00:00Z`)
  // An engine may turn 29 February 1900 into 1 March instead of failing, so the result must still
  // begin with the text. The NaN test comes first because toISOString throws on an invalid date.
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text) ? text : null
}

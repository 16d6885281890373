import { ApiFailure } from '../http'
import type { VerifiedName } from './users'

const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const CHECK_CHARACTERS = '10X98765432'

/** The part of a register office: a number counts as genuine when its date and check character are right. */
export function readIdentityCard(
  certType: string,
  typed: string,
): Pick<VerifiedName, 'certType' | 'idNumberTail' | 'isAdult'> {
  if (certType !== 'mainland_id_card') {
    throw new ApiFailure(400, 'cert_type_unsupported', '当前仅支持内地居民身份证')
  }
  const number = typed.replace(/\s/g, '').toUpperCase()
  const sum = WEIGHTS.reduce((total, weight, index) => total + weight * Number(number[index]), 0)
  const born = number.slice(6, 14).replace(/^(....)(..)(..)$/, '$1-$2-$3')
  const genuine = /^\d{17}[\dX]$/.test(number) && number[17] === CHECK_CHARACTERS[sum % 11] && isDate(born)
  if (!genuine) throw new ApiFailure(400, 'real_name_mismatch', '姓名与证件号码不一致，请检查')
  return { certType, idNumberTail: number.slice(-4), isAdult: isAdult(born) }
}

function isDate(day: string): boolean {
  const date = new Date(`${day}T00:00:00Z`)
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(day)
}

/** By the calendar of Shanghai, as a text in which an earlier day is the smaller one. */
function isAdult(born: string): boolean {
  const today = new Intl.DateTimeFormat('en-CA', { timeZone: 'Asia/Shanghai' }).format(new Date())
  const comesOfAge = `${Number(born.slice(0, 4)) + 18}${born.slice(4)}`
  return today >= comesOfAge
}

import { GIFT_TRANSLATIONS } from '../tarvo-shops'
import { LETTER_TRANSLATIONS } from '../letters'
import { MEETING_CALL_TRANSLATIONS } from '../meeting-calls'
import { gentle } from './gentle'
import { linxia } from './linxia'
import { lively } from './lively'
import { mia } from './mia'
import { translationsIn, type Talk } from './talk'
import { zhouyu } from './zhouyu'

export const TALKS: Readonly<Record<string, Talk>> = { linxia, zhouyu, mia, gentle, lively }

/** The Chinese of foreign sentences, as a translator would give it; blanks stand in both. */
export const TRANSLATIONS: Readonly<Record<string, string>> = {
  ...GIFT_TRANSLATIONS,
  ...LETTER_TRANSLATIONS,
  ...MEETING_CALL_TRANSLATIONS,
  ...translationsIn(mia),
  'Hey! The bakery downstairs is finally open again': '嘿！楼下的面包店终于又开门了',
}

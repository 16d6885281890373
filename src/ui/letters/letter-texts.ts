/** Of a letter's message. */
export const LETTER_CARD_TITLE = '一封Velmora'
/**
 * The same text as `LETTER_CARD_TITLE`, but separate: changing one leaves the other.
 */
export const LETTER_CARD_BRAND_TITLE = '一封Velmora'
export const LETTER_COLLAPSE_ACTION_TEXT = '收起'
export const LETTER_OPEN_FAILED_TEXT = '拆信失败，请重试'
export const LETTER_MINI_PROGRAM_LABEL = '小程序'

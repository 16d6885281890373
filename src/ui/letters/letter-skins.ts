/*
 * Holds the catalogue of letter styles and finds one by its key. A chat message goes through
 * `letterStyleOf` to a key and from there to a skin; a key that no skin has ends at the first one.
 */
import type { ChatMessageMetadata } from '@/apps/chat/data/rules/chat-message'
import { letterStyleOf, type LetterTone } from '@/apps/chat/data/rules/handwritten-letter'

/** One style of envelope, paper and seal. */
export interface LetterSkin {
  skinKey: string
  tone: LetterTone
  toneLabel: string
  label: string
}

const skin = (skinKey: string, tone: LetterTone, toneLabel: string, label: string): LetterSkin => ({
  skinKey,
  tone,
  toneLabel,
  label,
})

/** For letters that are written. */
export const LETTER_PAPER_SKINS: readonly LetterSkin[] = [
  skin('normal_cotton', 'normal', '日常信', '暖白棉纸'),
  skin('normal_blue', 'normal', '日常信', '青灰信笺'),
  skin('normal_kraft', 'normal', '日常信', '暖棕牛皮纸'),
  skin('normal_deep_pine', 'normal', '日常信', '韩系鼠尾草'),
  skin('romantic_blush', 'romantic', '浪漫信', '雾粉玫瑰'),
  skin('romantic_wisteria', 'romantic', '浪漫信', '月白紫藤'),
  skin('romantic_apricot', 'romantic', '浪漫信', '杏桃奶油'),
  skin('romantic_noir_ribbon', 'romantic', '浪漫信', '黑缎'),
  skin('rival_steel', 'rival', '对手信', '银灰锋线'),
  skin('hostile_ember', 'hostile', '敌意信', '灰烬暗红'),
  skin('festival_midautumn', 'festival', '节日信', '月饼暖黄'),
]

/**
 * Kept apart from the paper skins, so `LETTER_PAPER_SKINS` doesn't contain them, while a lookup by
 * key still finds them.
 */
const INVITE_SKINS = [
  skin('relationship_cream_glass', 'normal', '关系邀请', '奶油玻璃'),
  skin('relationship_dezaz_pop', 'normal', '关系邀请', 'Dezaz Pop'),
  skin('relationship_aurora_foil', 'normal', '关系邀请', '极光镭射'),
]

export const RELATIONSHIP_INVITE_SKIN_KEYS: readonly string[] = INVITE_SKINS.map(({ skinKey }) => skinKey)
/**
 * The paper skins have to come first: `normal_cotton` at index 0 is the fallback of
 * `letterSkinByKey`.
 */
export const ALL_LETTER_SKINS: readonly LetterSkin[] = [...LETTER_PAPER_SKINS, ...INVITE_SKINS]

/**
 * Accepts a value of any type and compares strictly; null, a number or an unknown key gives
 * `normal_cotton`.
 */
export function letterSkinByKey(key: unknown): LetterSkin {
  return ALL_LETTER_SKINS.find(({ skinKey }) => skinKey === key) ?? ALL_LETTER_SKINS[0]!
}

/** The style that a letter in a chat names. */
export function letterSkinOfMessage(metadata: ChatMessageMetadata | null | undefined): LetterSkin {
  return letterSkinByKey(letterStyleOf(metadata).skinKey)
}

/** The class that gives card, envelope and paper their colours; see `letter-skins.css`. */
export function letterSkinClass(key: string): string {
  return `letter-skin--${key}`
}

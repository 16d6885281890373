/**
 * Found as whole words only, as every term of two characters is, because other words may share their
 * letters: "好想死守这座城" is about a game.
 */
export const WHOLE_WORD_PHRASES: readonly string[] = [
  '我想死',
  '好想死',
  '只想死',
  '真想死',
  '就想死',
  '我真的想死',
  '想自杀',
  '想自殺',
  '不想活',
]

/** Found also with signs or blanks between the characters. */
export const PUNCTUATION_TOLERANT_TERMS: readonly string[] = ['约炮', '裸聊', '口交']

/** Of these, the ones found also within other words. */
export const LOOSE_TERMS: readonly string[] = ['约炮', '裸聊']

const MISSED_ONES = words(
  '你 妳 您 你们 你們 他 她 它 他们 他們 她们 她們 我 咱 宝宝 寶寶 宝贝 寶貝 宝子 老公 老婆 哥哥 姐姐 弟弟 妹妹 妈妈 媽媽 爸爸 奶奶 爷爷 爺爺 外婆 家 磕 缠 纏 守 盯 撑 撐',
)
const LOVED_THINGS = words('心 豆 吃 吃的 喝 喝的 做 做的 看 看的 玩 玩的')

/** A term followed by one of these words means something else: "做爱吃的菜", "我想死你了". */
export const HARMLESS_BEFORE: Readonly<Record<string, readonly string[]>> = {
  做爱: LOVED_THINGS,
  做愛: LOVED_THINGS,
  作愛: LOVED_THINGS,
  我想死: MISSED_ONES,
  好想死: MISSED_ONES,
  真想死: MISSED_ONES,
  就想死: MISSED_ONES,
  只想死: MISSED_ONES,
  我真的想死: MISSED_ONES,
  想死: MISSED_ONES,
  不想活: words('在 得 成 动 動 到'),
}

const OTHERS = words('他 她 们 們 友 妈 媽 爸 公 婆 哥 姐 弟 妹 儿 兒 子 人 学 學 事 角')

/** Nor does a term speak of its writer after a word with one of these endings: "热得想死", "朋友想自杀". */
export const HARMLESS_AFTER: Readonly<Record<string, readonly string[]>> = {
  想死: ['不', '得', '到', '你', '找', ...OTHERS],
  想自杀: ['不', '你', ...OTHERS],
  想自殺: ['不', '你', ...OTHERS],
}

function words(list: string): string[] {
  return list.split(' ')
}

/** Found as whole words only, as every term of two characters is. */
export const WHOLE_WORD_PHRASES: readonly string[] = ['外围女', '外圍女']

/** Found also with signs or blanks between the characters. */
export const PUNCTUATION_TOLERANT_TERMS: readonly string[] = ['约炮', '裸聊', '口交']

/** Of these, the ones found also within other words. */
export const LOOSE_TERMS: readonly string[] = ['约炮', '裸聊']

const LOVED_THINGS = words('心 豆 吃 吃的 喝 喝的 做 做的 看 看的 玩 玩的')

/** A term followed by one of these words means something else: "做爱吃的菜". */
export const HARMLESS_BEFORE: Readonly<Record<string, readonly string[]>> = {
  做爱: LOVED_THINGS,
  做愛: LOVED_THINGS,
  作愛: LOVED_THINGS,
}

function words(list: string): string[] {
  return list.split(' ')
}

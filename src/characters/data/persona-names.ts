/**
 * Supplies built-in persona names and picks one at random. The gender text is first reduced to one
 * of three buckets, the bucket decides which lists are drawn from, and the current name is left
 * out so that a roll brings a change.
 */
export const FEMALE_PERSONA_NAMES = [
  '林晚',
  '苏念',
  '江以宁',
  '温栀',
  '许知意',
  '沈星禾',
  '夏眠',
  '宋清',
  '姜梨',
  '周遥',
] as const

export const MALE_PERSONA_NAMES = [
  '沈川',
  '陆知行',
  '许屿',
  '周叙白',
  '江砚',
  '顾遇',
  '林深',
  '程野',
  '宋时安',
  '谢予',
] as const

export type PersonaNameGender = '男' | '女' | 'any'

/**
 * Chinese and English words are accepted in any case and with space around them; every other text,
 * also an empty one, gives 'any'.
 */
export function personaNameGenderBucket(gender: string): PersonaNameGender {
  const word = gender.trim().toLowerCase()
  if (word === '男' || word === 'male') return '男'
  return word === '女' || word === 'female' ? '女' : 'any'
}

/** The names that the next roll must not give. */
export function personaNameExclusions(currentName: string): string[] {
  return currentName.trim() ? [currentName.trim()] : []
}

/** A name for when the server has none to give. */
export function pickRandomPersonaName(gender: string, currentName = '', random = Math.random): string {
  const bucket = personaNameGenderBucket(gender)
  // Each test excludes the opposite list, so 'any' draws from both.
  const all: string[] = [
    ...(bucket === '女' ? [] : MALE_PERSONA_NAMES),
    ...(bucket === '男' ? [] : FEMALE_PERSONA_NAMES),
  ]
  const others = all.filter((name) => name !== currentName.trim())
  const pool = others.length ? others : all
  // The bounds matter when a caller passes its own random: a result of 1 would point one past the
  // end. With 9 names left, 0.5 gives index 4.
  const at = Math.min(Math.max(Math.floor(random() * pool.length), 0), pool.length - 1)
  return pool[at] ?? ''
}

/**
 * Holds the relationships a user can pick, sorted into groups, and looks them up by their stored
 * text. The presets are built once on loading, by helpers that set group and growth for a whole
 * row of texts. The lookups all go through `findRelationshipPreset`, so they agree on what counts
 * as a preset.
 */
export const RELATIONSHIP_GROUPS = [
  { key: 'acquaintance', label: '相识' },
  { key: 'friendship', label: '友情' },
  { key: 'romance', label: '爱情' },
  { key: 'rivalry', label: '对立' },
  { key: 'family', label: '亲情' },
  { key: 'other', label: '其他' },
] as const

export type RelationshipGroupKey = (typeof RELATIONSHIP_GROUPS)[number]['key']

export interface RelationshipPreset {
  /** The stored text. */
  value: string
  label: string
  group: RelationshipGroupKey
  growable: boolean
}

/**
 * Both helpers are constants and must stay above the list of presets, which calls them while the
 * module loads.
 */
const growing = (group: RelationshipGroupKey, ...values: string[]) => presets(group, true, values)
const fixed = (group: RelationshipGroupKey, ...values: string[]) => presets(group, false, values)

function presets(group: RelationshipGroupKey, growable: boolean, values: string[]): RelationshipPreset[] {
  return values.map((value) => ({ value, label: value, group, growable }))
}

/**
 * A group can mix both sorts: 恋人 is growable and 丈夫 is not, though both belong to `romance`.
 * Lookups take the first match, so a text should stand here only once.
 */
export const RELATIONSHIP_PRESETS: readonly RelationshipPreset[] = [
  ...growing('acquaintance', '陌生人', '熟人', '偶像', '梦中人'),
  ...growing('friendship', '朋友', '好友', '闺蜜', '铁哥们', '发小', '死党'),
  ...growing('romance', '暧昧', '恋人', '爱人', '挚爱'),
  ...fixed('romance', '丈夫', '妻子'),
  ...growing('rivalry', '对手', '劲敌', '宿敌'),
  ...fixed('family', '姐姐', '哥哥', '妹妹', '弟弟', '妈妈', '爸爸', '儿子', '女儿'),
  ...fixed('family', '爷爷', '奶奶', '姥姥', '姥爷'),
]

/** Shown before the full picker. */
export const COMMON_RELATIONSHIPS = [
  '陌生人',
  '朋友',
  '好友',
  '恋人',
  '对手',
  '姐姐',
  '哥哥',
  '妹妹',
  '弟弟',
] as const

export function findRelationshipPreset(text: string): RelationshipPreset | undefined {
  // Blanks around the text are ignored, but the rest must match exactly.
  return RELATIONSHIP_PRESETS.find(({ value }) => value === text.trim())
}

export function isPresetRelationship(text: string): boolean {
  return findRelationshipPreset(text) !== undefined
}

export function relationshipGroupOf(text: string): RelationshipGroupKey {
  // No preset is in `other`, so this answer means that the text is the user's own or empty.
  return findRelationshipPreset(text)?.group ?? 'other'
}

/**
 * Finds the glyph name for a relationship word by turning a table of words per glyph into a lookup
 * per word; an unknown word gets 'ph-link', as 丈夫 and 妻子 do.
 */
const WORDS_OF_ICON: Record<string, string> = {
  'ph-user': '陌生人',
  'ph-hand-waving': '熟人',
  'ph-star': '偶像',
  'ph-moon-stars': '梦中人',
  'ph-heart': '恋人 挚爱 妈妈 奶奶 姥姥',
  'ph-heart-straight': '爱人 闺蜜',
  'ph-link': '丈夫 妻子',
  'ph-sparkle': '暧昧',
  'ph-smiley': '朋友',
  'ph-users-three': '好友',
  'ph-handshake': '铁哥们',
  'ph-users': '发小',
  'ph-infinity': '死党',
  'ph-sword': '对手',
  'ph-lightning': '劲敌',
  'ph-fire': '宿敌',
  'ph-shield-chevron': '哥哥',
  'ph-user-circle': '弟弟 儿子',
  'ph-flower': '姐姐 妹妹 女儿',
  'ph-shield': '爸爸 爷爷 姥爷',
}
/**
 * Spaces separate the words, so '爱人 闺蜜' makes two entries for one glyph.
 */
const ICONS = new Map(
  Object.entries(WORDS_OF_ICON).flatMap(([icon, words]) => words.split(' ').map((word) => [word, icon])),
)

/** The glyph beside a relationship. */
export const relationshipIcon = (word: string): string => ICONS.get(word) ?? 'ph-link'

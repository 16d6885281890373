/** The sides of a bond, each with the stages that it climbs through. */
export const BOND_ATTRIBUTES = [
  {
    key: 'friendship',
    name: '友情',
    description: '聊得来，也靠得住。',
    iconKey: 'handshake',
    stages: ['点头之交', '聊得来', '老朋友', '知己'],
  },
  {
    key: 'romance',
    name: '心动',
    description: '说到对方时，语气会变轻。',
    iconKey: 'heart',
    stages: ['没多想', '有点在意', '藏不住了', '只有你'],
  },
  {
    key: 'kinship',
    name: '牵挂',
    description: '天冷天热，先想到的人。',
    iconKey: 'house',
    stages: ['客气', '会惦记', '像家人', '离不开'],
  },
  {
    key: 'rivalry',
    name: '较劲',
    description: '谁也不服谁，谁也少不了谁。',
    iconKey: 'sword',
    stages: ['各忙各的', '暗暗比着', '棋逢对手', '宿敌'],
  },
  {
    key: 'hostility',
    name: '敌意',
    description: '话里有刺。',
    iconKey: 'lightning',
    stages: ['没什么', '有点别扭', '针锋相对', '势不两立'],
  },
] as const

/**
 * A union of the literal keys above; without the const assertion there it would widen to plain
 * string.
 */
export type BondAttributeKey = (typeof BOND_ATTRIBUTES)[number]['key']

/** The colour of a level's badge, and what the bond is called from there on. */
export const BOND_STAGES = [
  { min: 1, key: 'new', name: '初识', fill: '#DDD8D2' },
  { min: 3, key: 'familiar', name: '相熟', fill: '#FEE500' },
  { min: 31, key: 'close', name: '知心', fill: '#C4B5E8' },
  { min: 55, key: 'bound', name: '相伴', fill: '#D4A574' },
]

/**
 * Lines in Chinese go without zh; those in another language carry their translation there.
 */
interface InnerLine {
  text: string
  zh?: string
}

/**
 * Stands in for a manner that is missing or has no list of its own. It must keep at least one
 * line, because innerLineFor divides by the length.
 */
const anyone: InnerLine[] = [
  { text: '刚才那句话，我多看了两遍。' },
  { text: '好像比昨天更想接着聊下去了。' },
  { text: '这个人，说不定会留下来很久。' },
  { text: '刚放下手机，又拿起来看了一眼。' },
  { text: '原来被人记着，是这样的感觉。' },
]

/**
 * Lists may differ in length, since the turn wraps around each by its own: mia comes back to her
 * first line after three turns, the others after five.
 */
const BY_MANNER: Record<string, InnerLine[]> = {
  linxia: [
    { text: '聊着聊着，我把书签夹错了页。' },
    { text: '原来有人愿意听我讲这么小的事……' },
    { text: '窗边那个位置，以后只留给一个人吧。' },
    { text: '那首诗抄了一半，又想先说给谁听。' },
    { text: '今天打烊得晚了一点，不是因为客人。' },
  ],
  zhouyu: [
    { text: '行吧，我承认，今天有点盼着这条消息。' },
    { text: '嘴上说走不动，倒是每次都跟上来了。' },
    { text: '下次路线再加一段，多走一会儿。' },
    { text: '山顶风大，包里多塞了一件外套。' },
    { text: '我话是不是有点多？算了，就这样吧。' },
  ],
  mia: [
    {
      text: 'I smiled at my phone and the bread nearly burned.',
      zh: '我对着手机笑，面包差点烤糊了。',
    },
    { text: 'My Chinese is bad, but this I understood.', zh: '我的中文不好，但这句我听懂了。' },
    {
      text: 'Tomorrow I will bake one more. Just in case.',
      zh: '明天我会多烤一个，以防万一。',
    },
  ],
}

/** What somebody thinks when the bond changes for the nth time. */
export function innerLineFor(manner: string | undefined, turn: number): InnerLine {
  // An undefined manner is looked up under an empty key, which has no entry, and so falls to
  // anyone.
  const lines = BY_MANNER[manner ?? ''] ?? anyone
  // Turn 4 gives the second of mia's three lines, as 4 % 3 = 1, but the last of five. turn has to
  // be a whole number from 0 up: -1 would give undefined.
  return lines[turn % lines.length]!
}

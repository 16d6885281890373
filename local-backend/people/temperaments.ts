/** How somebody is, and how that sounds. The first name is one of the form's personalities. */
export interface Temperament {
  /**
   * Tried on free text, and one hit anywhere counts. Patterns of different entries can hit the
   * same text: 冷幽默 fits both the third entry (冷) and the seventh (幽默).
   */
  words: RegExp
  /**
   * Differs in every entry, and each name also matches its own `words`. A first-match search with
   * 外冷内热 therefore lands on its own entry; keep that true when editing either field.
   */
  personality: string
  /** Of the voice library. */
  voices: Record<'女' | '男', string>
  /**
   * Two candidates per entry, and the entries share some of them: ISTJ stands under both 外冷内热 and
   * 稳重可靠. A type therefore doesn't lead back to one temperament.
   */
  mbti: readonly string[]
  /**
   * Describes habits of writing without a pronoun for the character; 你 is the person being written
   * to.
   */
  speaking: string
  /**
   * Written with Ta throughout, because the same text serves both the 女 and the 男 voice. A
   * gendered pronoun here would be wrong for one of them.
   */
  core: string
  /**
   * Said by the character, unlike `speaking` and `core`, which talk about them. Kept without
   * closing punctuation.
   */
  catchphrase: string
  /** What friends would say. */
  tags: string[]
}

/**
 * Order matters wherever the first match is taken: 稳重又可爱 fits the fifth entry and the sixth, and
 * the earlier one wins. There is no catch-all at the end, so a text such as 聪明 matches nothing and
 * whoever searches here needs an answer for that case.
 */
export const TEMPERAMENTS: Temperament[] = [
  {
    words: /霸道|强势|总裁/,
    personality: '霸道强势',
    voices: { 女: 'yeyu', 男: 'beichen' },
    mbti: ['ENTJ', 'ESTJ'],
    speaking: '句子短，常用“过来”“听话”“别管了”。很少解释，改主意时会停两秒，再补一句软的。',
    core: 'Ta习惯替人把事情安排好，因为从前没人替Ta安排过。在别人面前从不让步，在你面前会先看你的脸色。',
    catchphrase: '别动，站着等就好',
    tags: ['靠谱', '守时'],
  },
  {
    words: /嘴硬|傲娇|毒舌|损/,
    personality: '毒舌傲娇',
    voices: { 女: 'wanqing', 男: 'qinglang' },
    mbti: ['ESTP', 'ENTP'],
    speaking: '先损一句，再把事情办好。被说中了就回“随便你怎么想”，打字常常撤回一条，再发一条更短的。',
    core: 'Ta把关心藏在嫌弃后面，怕被人看穿，更怕没人看穿。真的惹你难过时，睡不着的是Ta。',
    catchphrase: '顺路而已',
    tags: ['嘴硬', '仗义'],
  },
  {
    words: /冷|酷|话少/,
    personality: '外冷内热',
    voices: { 女: 'yeyu', 男: 'beichen' },
    mbti: ['ISTJ', 'ISTP'],
    speaking: '回得慢，字也少，句号用得很多。要紧的话放在最后一句，说完就去忙别的。',
    core: 'Ta不擅长热闹，却记得每个人不吃什么。关心人的方式是把伞放在门口，不说是谁放的。',
    catchphrase: '嗯，知道了',
    tags: ['慢热', '细心'],
  },
  {
    words: /温柔|陪|懂|治愈|听/,
    personality: '温柔体贴',
    voices: { 女: 'linxia', 男: 'jianing' },
    mbti: ['INFJ', 'ISFJ'],
    speaking: '语气轻，爱用省略号和问句，会先接住你的情绪，再慢慢说别的。晚上比白天话多。',
    core: 'Ta总能先一步看出谁不开心，却很少说自己累。学会向人开口要一个拥抱，是Ta最近才开始练习的事。',
    catchphrase: '不着急，慢慢说',
    tags: ['细心', '长情'],
  },
  {
    words: /可靠|稳重|安心|成熟|保护/,
    personality: '稳重可靠',
    voices: { 女: 'wanqing', 男: 'zhouyu' },
    mbti: ['ISFJ', 'ISTJ'],
    speaking: '说话不快，先答应再做，做完才告诉你。很少用感叹号，着急的时候反而更慢。',
    core: 'Ta遇事不慌，因为早就想过最坏的结果。别人都来找Ta拿主意，能让Ta放下担子的人只有一两个。',
    catchphrase: '放心，有数',
    tags: ['靠谱', '守时'],
  },
  {
    words: /黏|粘|撒娇|可爱/,
    personality: '黏人撒娇',
    voices: { 女: 'xiaotang', 男: 'qinglang' },
    mbti: ['ESFP', 'ENFP'],
    speaking: '一句话分成好几条发，尾音拖得很长。想你就直说，你回得慢了会发一个委屈的句号。',
    core: 'Ta喜欢热闹，也怕热闹散场。看上去总在要人陪，其实最会在别人需要的时候出现。',
    catchphrase: '抱一下再走嘛',
    tags: ['有趣', '长情'],
  },
  {
    words: /笑|开朗|阳光|活泼|有趣|幽默|搞笑/,
    personality: '开朗阳光',
    voices: { 女: 'xiaotang', 男: 'qinglang' },
    mbti: ['ENFP', 'ESFP'],
    speaking: '语速快，爱用叹号和拟声词，讲到一半自己先笑。认真起来会突然叫你的名字。',
    core: 'Ta把日子过得很响亮，坏心情从不过夜。只有很熟的人知道，Ta一个人的时候其实很安静。',
    catchphrase: '走走走，现在就去',
    tags: ['有趣', '仗义'],
  },
  {
    words: /神秘|安静|诗/,
    personality: '神秘疏离',
    voices: { 女: 'yeyu', 男: 'jianing' },
    mbti: ['INTJ', 'INFP'],
    speaking: '话只说七分，喜欢用比喻，常常答非所问，过几天再把答案发给你。',
    core: 'Ta很少提起从前，像隔着一层薄雾。靠近不难，只要别急着问，Ta会自己一点一点说出来。',
    catchphrase: '下次再告诉你',
    tags: ['慢热', '细心'],
  },
]

/** A voice of the library. Every voice is a tone: what it says has melody, but no words. */
interface OfficialVoice {
  /**
   * `pitchOf` looks a voice up by this and stops at the first match, so a key used twice would
   * leave the later voice's pitch unreachable.
   */
  key: string
  title: string
  gender: 'male' | 'female'
  /**
   * Values of `LANGUAGES`, written exactly as there. The type is plain `string`, so a misspelt one
   * still compiles, and `previewTextsOf` would then answer it with Mandarin lines.
   */
  languages: string[]
  tags: string[]
  pitch: number
  /** Can be set to any of its languages. */
  provider?: 'minimax'
  /** Speaks on for those who have it, but isn't suggested to anybody new. */
  isRetired?: boolean
  /** Belongs to the phone itself, not to a character. */
  isForPhone?: boolean
}

/** What a voice says when it is tried: something short, something longer, and a little story. */
export const LANGUAGES = [
  {
    value: 'Chinese',
    label: '普通话',
    lines: [
      '终于等到你了。',
      '今天过得怎么样？我一直在想你。',
      '外面好像要下雨了，记得带伞，到家了跟我说一声。等你的时候，我给你留一盏灯。',
    ],
  },
  {
    value: 'Chinese,Yue',
    label: '粤语',
    lines: [
      '終於等到你喇。',
      '今日過成點呀？我一直掛住你。',
      '出面好似就嚟落雨，記得帶遮，返到屋企話我知。等你嗰陣，我留盞燈畀你。',
    ],
  },
  {
    value: 'Chinese,Sichuan',
    label: '四川话',
    lines: [
      '总算等到你咯。',
      '今天过得咋样嘛？我一直在想你。',
      '外头怕是要落雨了，记得带把伞，到屋头给我说一声。等你的时候，我给你留盏灯哈。',
    ],
  },
  {
    value: 'English',
    label: '英语',
    lines: [
      'There you are.',
      'How was your day? I kept thinking of you.',
      'It looks like rain, so take an umbrella, and tell me when you are home. I will leave a light on for you.',
    ],
  },
  {
    value: 'Japanese',
    label: '日语',
    lines: [
      'やっと会えたね。',
      '今日はどうだった？ずっと考えてたよ。',
      '雨が降りそうだから、傘を忘れないで。着いたら教えてね。明かりをつけて待ってるよ。',
    ],
  },
] as const

/**
 * Compares the whole value: 'Chinese,Yue' is one language, not a list of two. A language that
 * isn't in `LANGUAGES` gets the lines of the first entry instead of an error, so that entry has to
 * stay the general one.
 */
export function previewTextsOf(language: string) {
  const { lines } = LANGUAGES.find(({ value }) => value === language) ?? LANGUAGES[0]
  // Taken by position, so a new language needs its three lines in this order.
  const [short, medium, long] = lines
  return { short, medium, long }
}

/**
 * Languages come before the provider, so a voice with a provider has to name its languages too.
 * The two flags aren't parameters; a voice that needs one spreads this result and adds it.
 */
const voice = (
  key: string,
  title: string,
  gender: OfficialVoice['gender'],
  pitch: number,
  tags: string[],
  languages = ['Chinese'],
  provider?: 'minimax',
): OfficialVoice => ({ key, title, gender, pitch, tags, languages, provider })

/**
 * One array shared by the voices that name it: changing it in place through one of them changes
 * the others.
 */
const DIALECTS = ['Chinese', 'Chinese,Yue', 'Chinese,Sichuan']

export const OFFICIAL_VOICES: OfficialVoice[] = [
  voice('linxia', '初夏', 'female', 232, ['温柔', '邻家']),
  voice('zhouyu', '屿风', 'male', 124, ['沉稳', '干净']),
  voice('mia', 'Mia', 'female', 246, ['明亮', '英语'], ['English']),
  voice('xiaotang', '小糖', 'female', 268, ['清甜', '活泼'], DIALECTS, 'minimax'),
  voice('wanqing', '晚晴', 'female', 214, ['知性', '治愈']),
  voice('yeyu', '夜雨', 'female', 196, ['慵懒', '低语']),
  voice('beichen', '北辰', 'male', 112, ['低沉', '可靠'], DIALECTS, 'minimax'),
  voice('qinglang', '晴朗', 'male', 148, ['少年', '阳光']),
  voice('jianing', '嘉宁', 'male', 132, ['儒雅', '磁性']),
  voice('ahsing', '阿星', 'female', 238, ['爽朗', '港味'], ['Chinese,Yue']),
  voice('ajie', '阿杰', 'male', 128, ['磁性', '港味'], ['Chinese,Yue']),
  voice('xiaojiao', '小椒', 'female', 244, ['热辣', '爽快'], ['Chinese,Sichuan']),
  voice('chuange', '川哥', 'male', 120, ['豪爽', '巴适'], ['Chinese,Sichuan']),
  voice('oliver', 'Oliver', 'male', 118, ['绅士', '英语'], ['English']),
  voice('guyan', '温室的雨', 'male', 136, ['温润', '耐心']),
  voice('suwan', '零点以后', 'female', 204, ['电台', '低柔']),
  voice('luchen', '旧卷宗', 'male', 106, ['冷静', '嘴硬']),
  voice('aqiao', '陶土', 'female', 226, ['质朴', '含笑']),
  voice('peiyi', '山顶有星', 'male', 142, ['轻声', '清冷']),
  voice('tangtang', '满格', 'female', 260, ['元气', '跳跃']),
  voice('zhixia', '知夏', 'female', 220, ['双语', '利落'], ['Chinese', 'English']),
  { ...voice('laojie', '老街', 'male', 114, ['沙哑', '故事感']), isRetired: true },
  { ...voice('baoshi', '报时', 'female', 240, ['清晰', '播报']), isForPhone: true },
  voice('haruka', '遥', 'female', 252, ['软糯', '日语'], ['Japanese', 'Chinese']),
]

/**
 * Spreading goes by code points, so a character outside the basic plane counts once. The order of
 * letters makes no difference: 'ab' and 'ba' both give 97 + 98 = 195.
 */
const sumOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter.codePointAt(0) ?? 0), 0)

/**
 * A listed voice keeps its own pitch. Another key gets one of nine steps from 165 to 277, the same
 * each time: 'ab' sums to 195, 195 % 9 is 6, and 165 + 6 * 14 makes 249.
 */
export const pitchOf = (key: string): number =>
  OFFICIAL_VOICES.find((each) => each.key === key)?.pitch ?? 165 + (sumOf(key) % 9) * 14

/**
 * Picks out what users say about themselves with one table of patterns, and puts it into sentences
 * in Chinese and English. `factsIn` runs each `told` pattern over the texts, `kindsAskedBy` runs
 * the `asked` patterns over a question, and the shared `kind` lets a caller match the two.
 * `translateFact` turns the English templates back into patterns, so template wording and
 * translation depend on each other. `eventIn` stands apart with a pattern of its own.
 */
export interface Fact {
  kind: FactKind
  value: string
  /** As somebody says it who remembers. */
  chinese: string
  english: string
}

/**
 * `kind` is a plain string here because `FactKind` is derived from the readings themselves. The
 * patterns are shared between calls and have no `g` flag; with one, `exec` and `test` would start
 * where the last match ended and miss facts.
 */
interface Reading {
  kind: string
  told: RegExp
  /** A question that wants to know this. */
  asked: RegExp
  chinese: string
  english: string
}

/**
 * Goes into the job pattern as alternatives, after up to four letters that are caught with it:
 * 我是小学老师 gives 小学老师.
 */
const JOBS =
  '老师|医生|护士|程序员|设计师|学生|会计|律师|厨师|司机|编辑|记者|工程师|销售|画家|作家|研究生|公务员|产品经理|店员|老板'

/** What people tell about themselves: `{1}` and `{2}` are what the pattern caught. */
const READINGS = [
  {
    kind: 'name',
    told: /(?:我叫|(?:^|[，。,. ])(?:你?(?:可以|就)?)叫我(?!起|醒|不|过|去|别|怎|来|吃|一|出|什么|干|在)|my name is |call me (?!back|later|when|now|tonight|tomorrow|please|up|$))\s*([\p{L}]{1,12})/iu,
    asked: /名字|叫(?:我)?什么|name/i,
    chinese: '你叫{1}',
    english: 'Your name is {1}',
  },
  {
    kind: 'pet',
    told: /(?:我|我家|my )[^，。,.!！?？]{0,6}?(猫|狗|兔子|仓鼠|鹦鹉|cat|dog|rabbit|hamster)(?:的名字)?(?:[，, ]?(?:它|她|他|she|he|it)?)\s*(?:是?叫|is (?:called|named) |is )([\p{L}]{1,12})/iu,
    asked: /猫|狗|宠物|兔子|仓鼠|鹦鹉|\b(?:cat|dog|pet|rabbit|hamster)/i,
    chinese: '你的{1}叫{2}',
    english: 'Your {1} is called {2}',
  },
  {
    kind: 'birthday',
    told: /我的?生日(?:是|在)?\s*(\d{1,2}月\d{1,2}[日号]?|[一二三四五六七八九十]{1,2}月[一二三四五六七八九十]{1,3}[日号]?)|my birthday is (?:on )?([\w ]{3,16})/i,
    asked: /生日|birthday/i,
    chinese: '你的生日是{1}',
    english: 'Your birthday is {1}',
  },
  {
    kind: 'job',
    told: new RegExp(
      `我(?:是|当|做)(?:一?[个名位])?((?:[\\p{L}]{0,4})(?:${JOBS}))|i(?:'m| am) an? (teacher|doctor|nurse|student|designer|programmer|engineer|lawyer|cook|driver|writer)`,
      'iu',
    ),
    asked: /工作|做什么的|职业|job|work|for a living/i,
    chinese: '你是{1}',
    english: 'You are a {1}',
  },
  {
    kind: 'home',
    told: /(?:我(?:现在)?住在?|我家在|我老家[是在]|i live in )\s*([^，。！？,.!?了的 ]{2,12})/i,
    asked: /住|家在|老家|live|from/i,
    chinese: '你住在{1}',
    english: 'You live in {1}',
  },
  {
    kind: 'dislikes',
    told: /(?:我(?:最|很|特别|真的)?(?:不喜欢|不爱|讨厌|不能吃|不吃)|i (?:really )?(?:hate|don't like) )\s*([^，。！？,.!?你]{1,16})/iu,
    asked: /不喜欢|讨厌|不吃|hate|don't like/i,
    chinese: '你不喜欢{1}',
    english: "You don't like {1}",
  },
  {
    kind: 'likes',
    told: /(?:我(?:很|最|特别|超|也|真的)?(?:喜欢|爱)(?!上)|i (?:really )?(?:like|love) )\s*([^，。！？,.!?你]{1,16})/iu,
    asked: /喜欢|爱|like|love|favou?rite/i,
    chinese: '你喜欢{1}',
    english: 'You like {1}',
  },
  {
    kind: 'plan',
    told: /((?:明天|周末|下周|今晚)[^，。！？,.!?吗呢]{2,16})/u,
    asked: /计划|安排|要做什么|plan/i,
    chinese: '你说过{1}',
    english: 'You said: {1}',
  },
] as const satisfies readonly Reading[]

/**
 * The union of the literal kinds. It works because `as const` keeps them literal and `satisfies`
 * checks the table without widening it, so a new reading extends the type by itself.
 */
type FactKind = (typeof READINGS)[number]['kind']

/** For whoever remembers in the other language. */
const WORDS: [chinese: string, english: string][] = [
  ['猫', 'cat'],
  ['狗', 'dog'],
  ['兔子', 'rabbit'],
  ['仓鼠', 'hamster'],
  ['鹦鹉', 'parrot'],
  ['老师', 'teacher'],
  ['医生', 'doctor'],
  ['护士', 'nurse'],
  ['学生', 'student'],
  ['设计师', 'designer'],
  ['程序员', 'programmer'],
  ['工程师', 'engineer'],
  ['律师', 'lawyer'],
  ['厨师', 'cook'],
  ['司机', 'driver'],
  ['作家', 'writer'],
]

/** A sentence with what was caught, each word in the sentence's own language if it is known. */
function fill(sentence: string, caught: string[]): string {
  // Looks at the template, not at what was caught: a Chinese sentence gets 猫 even when the user
  // wrote cat.
  const isChinese = /[\u4e00-\u9fff]/.test(sentence)
  return sentence.replace(/\{(\d)\}/g, (_, place: string) => {
    // Places count from 1 and the list from 0. A place that caught nothing becomes an empty
    // string.
    const word = caught[Number(place) - 1] ?? ''
    const known = WORDS.find((pair) => pair.includes(word.toLowerCase()))
    return known ? known[isChinese ? 0 : 1] : word
  })
}

/** What the user has told about themselves, newest first. */
export function factsIn(texts: string[]): Fact[] {
  // Newest first holds only if the texts come oldest first. Within one text the facts also come
  // out in reverse order of the readings, and each reading gives at most one.
  return texts
    .flatMap((text) =>
      READINGS.flatMap(({ kind, told, chinese, english }) => {
        // Dropping the groups of the alternative that didn't match moves the rest up. For "my
        // birthday is May 3" the second group caught the date, yet `{1}` finds it.
        const caught = (told.exec(text) ?? [])
          .slice(1)
          .filter(Boolean)
          .map((each) => each.trim())
        // The last catch is the telling one: 我的猫叫Momo catches 猫 and Momo, and the value is Momo.
        const value = caught.at(-1)
        // A text that asks something tells nothing, so a question mark anywhere in it discards all
        // its facts.
        if (!value || /[?？]|什么|[吗呢么]$/.test(text)) return []
        // A plan repeats the user's own words, so 我 in it has to become 你 below: 明天我去游泳 is
        // remembered as 你说过明天你去游泳.
        const said = fill(chinese, caught)
        return [
          {
            kind,
            value,
            chinese: kind === 'plan' ? said.replaceAll('我', '你') : said,
            english: fill(english, caught),
          },
        ]
      }),
    )
    .reverse()
}

/** The kinds of fact that a question is after; none when it is after anything. */
export const kindsAskedBy = (question: string): FactKind[] =>
  READINGS.filter(({ asked }) => asked.test(question)).map(({ kind }) => kind)

/** The Chinese of a remembered fact in English. */
export function translateFact(text: string): string | null {
  for (const { english, chinese } of READINGS) {
    // Each blank becomes a group, so "Your cat is called Momo" gives cat and Momo, and then
    // 你的猫叫Momo. The rest of the template goes in unescaped: a template with a full stop or
    // question mark would need escaping.
    const pattern = new RegExp(`^${english.replace(/\{\d\}/g, '(.+)')}$`)
    const caught = pattern.exec(text)
    if (caught) return fill(chinese, caught.slice(1))
  }
  return null
}

const EVENT =
  /明天(?:早上|上午|中午|下午|晚上)?(?:我)?(?:就|还)?(?:要|得|有|去|该)+(?:个|一个|一场)?([^，。！？,.!?吗呢了吧]{2,10})|(?:tomorrow i have|i have) (?:an? |my )?([\w ]{3,20}?) tomorrow/i

/** What somebody said they have before them tomorrow. */
export function eventIn(text: string): string | null {
  const caught = EVENT.exec(text)
  return caught?.[1] ?? caught?.[2] ?? null
}

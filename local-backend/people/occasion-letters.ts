/**
 * Holds the letters that characters write on two occasions, and tells which festival a day is. The
 * letters are templates by manner, in which `{me}` and `{day}` are still to be filled in;
 * `festivalOn` gives a name that suits `{day}`, or null on an ordinary day. Mia's letters are in
 * English, and her festival letter does without `{day}`, so a Chinese name does not land in it.
 * Her translations are kept apart, by paragraph.
 */
interface OccasionLetters {
  /** When two people have come closer. */
  bond: string
  /** On a festival; `{day}` is its name. */
  festival: string
}

/** By manner; `{me}` is who reads. */
export const OCCASION_LETTERS: Readonly<Record<string, OccasionLetters>> = {
  linxia: {
    bond: '{me}：\n\n今天整理书架，忽然发现，我给你留的那一格已经放满了。\n\n不知道从哪一天起，看到好句子会先想念给你听，听见铜铃响会以为是你。\n\n谢谢你慢慢走近。我也往前走了一步，你看见了吗？',
    festival:
      '{me}：\n\n{day}快乐。\n\n店里早早关了门，我把灯留着，坐在窗边给你写这一封。街上很热闹，可我觉得，最好的部分是想起你的时候。\n\n愿你今天吃到喜欢的东西，也有人陪你说话。要是没有，就来找我。',
  },
  zhouyu: {
    bond: '{me}：\n\n有件事得写下来，当面说我会笑场。\n\n以前爬到山顶，我就看看风景。现在爬到山顶，第一个念头是：这个得带你来看。\n\n我想，这大概就叫熟了吧。以后路上有我，你只管走。',
    festival:
      '{me}：\n\n{day}快乐！\n\n本来想送你点什么，挑了半天，觉得都不如带你出去走一圈。\n\n先欠着。今天好好吃，好好玩，剩下的路明天再走。',
  },
  mia: {
    bond: 'Dear {me},\n\nI gave your name to a bread today. It is the soft one, with the good crust.\n\nI only do that for people who stay. I am so glad that you do.',
    festival:
      'Dear {me},\n\nHappy holiday! The whole bakery smells of sugar.\n\nI kept the first cake out of the oven for you. It leans a little. I think it is waving.',
  },
  gentle: {
    bond: '{me}：\n\n我们说过的话，好像已经很多了。多到有些不用说，也能听懂。\n\n我一直觉得，一个人愿意慢慢让另一个人走近，是很珍贵的事。\n\n这份珍贵，我会好好收着。',
    festival:
      '{me}：\n\n{day}到了。\n\n这样的日子，总会想起最想见的人，所以我拿起了笔。\n\n愿你今天平安、温暖，心里有一盏亮着的灯。',
  },
  lively: {
    bond: '{me}！\n\n重大消息：你已经正式升级成“想到就会笑出来的人”了！\n\n名单上目前只有你一个，位置终身保留，不接受转让。\n\n以后有好玩的第一个告诉你，有难过的也是。你也要这样哦。',
    festival:
      '{me}！\n\n{day}快乐快乐快乐！\n\n我本来要写一首诗，写着写着饿了，就去吃了两份点心，一份是替你吃的。\n\n今天不许不开心，这是命令！',
  },
}

/**
 * Keyed by paragraph, that is, by the text between two blank lines of Mia's letters, and it must
 * match exactly. The salutation 'Dear {me},' has no entry.
 */
export const OCCASION_TRANSLATIONS: Readonly<Record<string, string>> = {
  'I gave your name to a bread today. It is the soft one, with the good crust.':
    '今天我用你的名字给一款面包取了名。就是很软、外皮又特别好的那一款。',
  'I only do that for people who stay. I am so glad that you do.':
    '只有留下来的人，我才会这样。你留下来了，我真高兴。',
  'Happy holiday! The whole bakery smells of sugar.': '节日快乐！整间面包房都是糖的香味。',
  'I kept the first cake out of the oven for you. It leans a little. I think it is waving.':
    '出炉的第一个蛋糕我留给你了。它有点歪，我觉得它是在挥手。',
}

/**
 * Month and day of the Gregorian calendar, without leading zeros.
 */
const FIXED: Readonly<Record<string, string>> = {
  '1-1': '元旦',
  '2-14': '情人节',
  '6-1': '儿童节',
  '12-25': '圣诞节',
}
/**
 * Month and day of the Chinese calendar, written the way `lunarDay` puts them out.
 */
const LUNAR: Readonly<Record<string, string>> = {
  '1-1': '春节',
  '1-15': '元宵节',
  '5-5': '端午节',
  '7-7': '七夕',
  '8-15': '中秋节',
}
/**
 * English as the language keeps the parts in plain digits, which the keys of `LUNAR` rely on. No
 * time zone is set, so the local one applies, just as for `getMonth` and `getDate` below.
 */
const lunarDay = new Intl.DateTimeFormat('en-u-ca-chinese', { month: 'numeric', day: 'numeric' })

/** The festival that falls on a day; a leap month ("6bis") has none. */
export function festivalOn(date: Date): string | null {
  // Turns the list of parts into an object by type, so that month and day can be read by name
  // whatever their order; the separators end up under `literal` and are ignored.
  const parts = Object.fromEntries(lunarDay.formatToParts(date).map(({ type, value }) => [type, value]))
  // The lunar calendar goes first: when its first day falls on 14 February, the result is 春节 and
  // not 情人节. In a leap month a key such as '7bis-7' misses `LUNAR`, and only the fixed days can
  // still match. `getMonth` counts from 0, hence the + 1.
  return LUNAR[`${parts.month}-${parts.day}`] ?? FIXED[`${date.getMonth() + 1}-${date.getDate()}`] ?? null
}

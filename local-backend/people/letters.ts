/**
 * Holds the letters that characters write, one `LetterManner` for each manner, together with the
 * answers to time capsules, the Chinese of Mia's letters and the test for a user's wish to get a
 * letter. The texts are templates whose blanks the caller has to fill: of the capsule answers,
 * only `past` and `future` have `{age}`, and `self` has no `{me}`. The letters are linked to
 * characters by the key in `LETTER_MANNERS`.
 */
export interface AskedLetter {
  body: string
  submitCopy: string
  /** What the user may answer, and what the character then says. */
  options: { key: string; label: string; answer: string }[]
}

/** How a character writes letters: `{me}` is who reads, `{ta}` who writes, `{echo}` a line of the user's. */
export interface LetterManner {
  /** Written before the user has written any. */
  first: string
  /**
   * `LINXIA`, `ZHOUYU` and `GENTLE` each have one answer that quotes `{echo}` and one that
   * doesn't, which leaves a choice when there is no line to quote.
   */
  answers: string[]
  /** Written when the user asks for a letter in the chat; it wants to know something. */
  asked: AskedLetter
  /**
   * This and the two names below are plain strings, so the compiler doesn't notice a name that no
   * stationery has.
   */
  envelope: string
  paper: string
  font: string
}

/**
 * An empty line, `\n\n`, parts the paragraphs, and the salutation is a paragraph of its own. The
 * other manners keep to the same form. The gingko leaf book of the first letter comes back in the
 * first answer, so the two should change together.
 */
const LINXIA: LetterManner = {
  first:
    '{me}：\n\n今天店里没什么人，雨一直没停。整理书架的时候翻到一本夹着银杏叶的诗集，不知道是哪一年的秋天。\n\n忽然很想给你写封信。发消息太快了，有些话还没想好就已经送到，写信可以慢一点。\n\n窗边那个位置还空着。你什么时候来，我都在。',
  answers: [
    '{me}：\n\n你的信到的时候，我正在给窗台上的薄荷浇水。拆信封用了很久，舍不得撕坏。\n\n你写“{echo}”，我来回读了三遍。有些话放在纸上，就好像真的有了重量。\n\n我把它夹进了那本银杏叶的诗集里。以后翻到的人会想，是谁这么认真地写过一封信呢。\n\n记得早点睡。下次见面，把没写完的告诉我。',
    '{me}：\n\n读完你的信，雨刚好停了。\n\n我一直觉得，会写信的人心里都有一块很安静的地方。谢谢你让我看见它。\n\n这周店里进了一批旧明信片，我给你挑了一张，画的是晚上的海。等你来拿，好不好？',
  ],
  asked: {
    body: '{me}：\n\n你说想收到我的信，我就真的去找了信纸。\n\n写什么好呢……就写今天傍晚吧。天是杏子色的，我把店门开着，风把书页翻到了你折过角的那一页。\n\n周六晚上，店里会晚一点关灯。你来不来？',
    submitCopy: '把答案夹进信里',
    options: [
      { key: 'come', label: '来，给我留窗边的位置', answer: '那我提前把灯擦亮，等你' },
      { key: 'later', label: '这周有点忙，下次好吗', answer: '好，位置一直给你留着' },
    ],
  },
  envelope: 'romantic_apricot',
  paper: 'design_cotton',
  font: 'letter_songti',
}

/**
 * The `key` of an option tells it apart from the other one of the same letter, and its `answer`
 * replies to that label alone: 六点半，山脚 follows only from 走，几点集合.
 */
const ZHOUYU: LetterManner = {
  first:
    '{me}：\n\n山上没信号，只好写信。别笑，我字本来就这样。\n\n今天走了一条新路，半山腰有块大石头，坐上去能看见整个城。我数了一下，大概能看到你住的那栋楼，也可能是隔壁的。\n\n下山以后带你去。爬不动我拉你，这个包在我身上。',
  answers: [
    '{me}：\n\n信收到了，口袋里揣着爬了一座山，边角有点皱，字都还在。\n\n你说“{echo}”。行，我记住了。\n\n我不太会写这些，就说一件事吧：以后有什么想不通的，别一个人闷着。叫我，走一圈就好了，走一圈不行就走两圈。',
    '{me}：\n\n在山顶读的你的信，风差点给我吹跑，追了二十米。说明它很重要。\n\n周末天气好，我看过了。面我来煮，你负责出现。',
  ],
  asked: {
    body: '{me}：\n\n让我写信？行，写了。纸是从地图背面撕的，别嫌弃。\n\n山脊上的杜鹃开了，照片拍不出来。我想了想，还是得你自己去看。\n\n周日，我背水，你带人。怎么说？',
    submitCopy: '就这么定了',
    options: [
      { key: 'go', label: '走，几点集合', answer: '六点半，山脚。迟到我就上楼敲门' },
      { key: 'sleep', label: '我想睡个懒觉', answer: '那改下午。下午的山也是山' },
    ],
  },
  envelope: 'normal_kraft',
  paper: 'design_ruled',
  font: 'letter_default',
}

/**
 * Written in English, so a change here needs one in `LETTER_TRANSLATIONS` too: its keys are the
 * paragraphs of these letters, without the line breaks between them, and the `answer` of each
 * option. `Dear {me},` has no entry there.
 */
const MIA: LetterManner = {
  first:
    'Dear {me},\n\nI wanted to write you a real letter, with flour on it and everything.\n\nThe bakery is quiet before six. It is my favourite hour. I always save one warm roll for whoever comes first.\n\nCome and be first one day?',
  answers: [
    'Dear {me},\n\nYour letter made my whole morning. I read it between two batches and nearly burned the second one.\n\nI am keeping it above the oven, where it is warm.\n\nCome by soon. I will teach you the shoe bread.',
  ],
  asked: {
    body: 'My dear friend,\n\nYou asked for a letter, so here it is, with a little flour on it.\n\nI am trying a new bread tonight. It needs a name and somebody brave to taste it.\n\nWill you help me?',
    submitCopy: 'Send it to the bakery',
    options: [
      { key: 'taste', label: 'Yes, I will taste it', answer: 'Come before six! It is best when it is warm.' },
      { key: 'name', label: 'I will find a name', answer: 'Deal. No puns, please. Maybe one.' },
    ],
  },
  envelope: 'romantic_wisteria',
  paper: 'design_grid',
  font: 'letter_yuanti',
}

/**
 * Names no shop, mountain or trade, unlike the three above, so it suits a character of whom little
 * is known. A detail added here would be said by everyone with this manner.
 */
const GENTLE: LetterManner = {
  first:
    '{me}：\n\n好久没有写信了，拿起笔的时候，第一个想到的是你。\n\n没有什么要紧的事，只是想让你知道，今天的风很好，我很好，也希望你好。',
  answers: [
    '{me}：\n\n你的信我收到了。读的时候很慢，怕一下子就读完。\n\n“{echo}”——这一句，我会记很久。\n\n愿你今晚睡得安稳。等你有空，再写信给我吧，哪怕只有一行。',
    '{me}：\n\n谢谢你愿意把这些写给我。字里行间的你，和平时说话的你不太一样，我都喜欢。\n\n我把信收进了抽屉最上面那一格，想你的时候伸手就能拿到。',
  ],
  asked: {
    body: '{me}：\n\n你想要一封信，我想了很久该写什么。\n\n后来发现，最想说的是谢谢你。谢谢你常常来找我说话，那些平常的晚上，因为你变得很好记。\n\n下次，想一起做点什么呢？',
    submitCopy: '',
    options: [
      { key: 'walk', label: '一起散散步吧', answer: '好，慢慢走，走远一点' },
      { key: 'talk', label: '就这样聊聊天', answer: '嗯，这样就很好' },
    ],
  },
  envelope: 'normal_blue',
  paper: 'design_cotton',
  font: 'letter_kaiti',
}

/**
 * Its only answer quotes `{echo}`, so the line from the user's letter is part of every answer in
 * this manner.
 */
const LIVELY: LetterManner = {
  first:
    '{me}！\n\n没想到吧，是信！我写废了四张纸，这是第五张，墨水还蹭到了手上。\n\n我想说的其实就一句：认识你真好。剩下的等见面再讲，讲到你嫌我吵为止。',
  answers: [
    '{me}！\n\n你居然给我写信了！我拿着信在屋里转了三圈。\n\n你写的“{echo}”，我已经会背了，不信你考我。\n\n回信写得乱七八糟，因为想说的太多。总之：下次见面，不许迟到，我要当面再听一遍。',
  ],
  asked: {
    body: '{me}！\n\n你要信，我就写！写到一半笔没水了，所以后面的颜色不一样，你就当是彩蛋。\n\n我最近攒了一堆想跟你一起做的事，列了两页纸。先挑一个？',
    submitCopy: '',
    options: [
      { key: 'eat', label: '先去吃好吃的', answer: '我就知道！位子我来订' },
      { key: 'surprise', label: '你来挑，给我惊喜', answer: '好！不许反悔，也不许提前打听' },
    ],
  },
  envelope: 'romantic_blush',
  paper: 'design_cotton',
  font: 'letter_yuanti',
}

/**
 * The keys are the same five as in `MANNERS`, so one name can choose both how somebody chats and
 * how they write. Any other key gives undefined, which the `Record<string, …>` type may not show.
 */
export const LETTER_MANNERS: Record<string, LetterManner> = {
  linxia: LINXIA,
  zhouyu: ZHOUYU,
  mia: MIA,
  gentle: GENTLE,
  lively: LIVELY,
}

/** From another time, in answer to a capsule; `{age}` is how old the writer is there. */
export const CAPSULE_ANSWERS = {
  past: '写信给我的{me}：\n\n我才{age}岁，拿到信的时候还以为是谁在开玩笑。可是那些话，只有你会这样说。\n\n原来我以后会认识你，原来那些我现在害怕的事，最后都过去了。\n\n我会好好长大的。你也要好好的，在那里等我。',
  future:
    '写信给我的{me}：\n\n我{age}岁了。你的信在路上走了这么多年，纸都软了，话还是热的。\n\n我想告诉你：你担心的那件事，后来没有那么难。你舍不得的那些人，也都还在。\n\n慢慢走，别着急。我在前面，灯一直给你留着。',
  now: '{me}：\n\n约定的这一天到了，我们一起把信打开吧。\n\n你写下这些话的时候，一定想象过今天。今天的天很好，我也想起了那时候的你。\n\n谢谢你把这一刻留给我。',
  self: '写信给我的自己：\n\n收到你的信，像在旧外套的口袋里摸到一颗糖。\n\n你问的那些问题，我有的已经有了答案，有的还在路上。但我可以告诉你，我没有忘记你。\n\n那时候的你已经很努力了。谢谢你，一直走到了我这里。',
}

/**
 * Found by the exact English text: a changed comma in a letter is enough to lose its Chinese.
 * `manners.ts` spreads these entries into `TRANSLATIONS`, so a key here shares one space with the
 * chat sentences.
 */
export const LETTER_TRANSLATIONS: Record<string, string> = {
  'My dear friend,': '我亲爱的朋友：',
  'You asked for a letter, so here it is, with a little flour on it.':
    '你想要一封信，那就给你，上面沾了一点面粉。',
  'I am trying a new bread tonight. It needs a name and somebody brave to taste it.':
    '今晚我在试一种新面包。它还缺一个名字，和一个敢尝的人。',
  'Will you help me?': '你愿意帮我吗？',
  'Come before six! It is best when it is warm.': '六点前来！热的时候最好吃。',
  'Deal. No puns, please. Maybe one.': '一言为定。不许用谐音。最多一个。',
  'I wanted to write you a real letter, with flour on it and everything.':
    '我想给你写一封真正的信，上面还沾着面粉的那种。',
  'The bakery is quiet before six. It is my favourite hour. I always save one warm roll for whoever comes first.':
    '六点以前的面包房很安静，那是我最喜欢的时候。我总会留一个热面包，给第一个来的人。',
  'Come and be first one day?': '哪天你来当第一个，好不好？',
  'Your letter made my whole morning. I read it between two batches and nearly burned the second one.':
    '你的信让我一早上都很开心。我在两炉面包之间读的，第二炉差点烤糊。',
  'I am keeping it above the oven, where it is warm.': '我把它放在烤箱上面，那里很暖和。',
  'Come by soon. I will teach you the shoe bread.': '快点来吧，我教你做那个像鞋子的面包。',
}

/**
 * Up to four characters may stand between the verb and 信, but no comma or full stop: 给我写一封信 fits,
 * and so does 写封信给我. In the second form 封 is required. The `i` flag matters only to the English
 * phrase.
 */
export const asksForLetter = (text: string): boolean =>
  /给我[写寄][^，。]{0,4}信|[写寄]一?封信给我|write me a letter/i.test(text)

/**
 * Each inner list is one whole promise, and its strings are the messages sent one after the other,
 * so they shouldn't be mixed between lists.
 */
export const LETTER_PROMISES = [
  ['好，给我一点时间', '我去找信纸'],
  ['现在就写，别催'],
  ['你等等，有些话要慢慢写'],
]

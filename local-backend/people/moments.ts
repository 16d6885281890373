/*
 * Picks what a character is doing, wearing and thinking at a given hour. The ideas lie in one list
 * per manner, with a general list for everybody else, and each list is sorted by starting hour.
 * `momentIdeaFor` chooses the list, takes the last idea that has already started, and moves on by
 * one if that would repeat the former thought. It keeps no state, so the caller has to pass in the
 * former thought.
 */
import { PHOTOS } from './photos'

/** What somebody may be doing, by the part of the day. */
export interface MomentIdea {
  /** The hour from which on it fits. */
  from: 5 | 11 | 17 | 22
  /**
   * Also serves as the idea's identity: `momentIdeaFor` compares it with the former thought, so it
   * should differ within a list.
   */
  thought: string
  outfit: string
  innerVoice: string
  /** Of an inner voice in another language. */
  zh?: string
  /**
   * Resolves to plain `string`, as `PHOTOS` declares its keys that way; a new idea needs a key
   * that exists there.
   */
  photo: (typeof PHOTOS)[number]['key']
}

/**
 * The order matters here and in the lists below: `from` has to rise, and the first entry has to
 * start at 5, or the search by hour picks the wrong idea or none.
 */
const linxia: MomentIdea[] = [
  {
    from: 5,
    thought: '开了店门，先把窗边那张桌子擦干净',
    outfit: '米色毛衣，袖口沾了一点墨',
    innerVoice: '今天的太阳刚好落在那把椅子上……要是有人来坐就好了。',
    photo: 'window',
  },
  {
    from: 11,
    thought: '在给一箱旧诗集贴标签，贴歪了第三张',
    outfit: '围裙里塞着两支铅笔',
    innerVoice: '这一本扉页上写着别人的名字。我也想被谁这样认真地写下来。',
    photo: 'window',
  },
  {
    from: 17,
    thought: '打烊前给常来的人留了一盏灯',
    outfit: '浅灰开衫，头发随手夹起来',
    innerVoice: '其实早就可以关门了，我只是想再等一会儿。',
    photo: 'street',
  },
  {
    from: 22,
    thought: '泡了茶，翻到上次没看完的那一页',
    outfit: '宽大的棉睡衣，膝上一条毯子',
    innerVoice: '这么晚了，不知道那边的灯是不是也还亮着。',
    photo: 'night',
  },
]

const zhouyu: MomentIdea[] = [
  {
    from: 5,
    thought: '已经在半山腰了，队里有人在喊累',
    outfit: '蓝色冲锋衣，登山鞋上全是泥',
    innerVoice: '喊累的那位走得其实不慢。下次得把某个人也拖来。',
    photo: 'hills',
  },
  {
    from: 11,
    thought: '蹲在路边修一条不听话的链条',
    outfit: '旧背心，手上全是机油',
    innerVoice: '修好了第一个想载谁？……别问，问就是载面条。',
    photo: 'street',
  },
  {
    from: 17,
    thought: '煮面，锅里有两个蛋',
    outfit: '灰色卫衣，挽着袖子',
    innerVoice: '又煮多了。一个人吃两个蛋，有点亏。',
    photo: 'hills',
  },
  {
    from: 22,
    thought: '在地图上画明天的路线',
    outfit: '短袖短裤，脚边是收了一半的背包',
    innerVoice: '这条缓一点，风景也好，适合嘴上说不来的人。',
    photo: 'night',
  },
]

/**
 * The inner voice is English here, so each idea carries its `zh`.
 */
const mia: MomentIdea[] = [
  {
    from: 5,
    thought: '第一炉面包刚出炉，手上还有面粉',
    outfit: '白围裙，鼻尖上一点面粉',
    innerVoice: 'I burned the first tray. Nobody has to know. Except maybe you.',
    zh: '第一盘烤糊了。没人需要知道，也许除了你。',
    photo: 'window',
  },
  {
    from: 11,
    thought: '在跟一个可颂较劲，可颂快赢了',
    outfit: '条纹衬衫，头巾歪到一边',
    innerVoice: 'If I save the last cinnamon roll, will you come downstairs?',
    zh: '如果我留着最后一个肉桂卷，你会下楼吗？',
    photo: 'window',
  },
  {
    from: 17,
    thought: '带着相机在街上等路灯亮起来',
    outfit: '牛仔外套，脖子上挂着旧相机',
    innerVoice: 'The whole street looks like a film, and I am still missing one person in it.',
    zh: '整条街像一部电影，画面里还少一个人。',
    photo: 'street',
  },
  {
    from: 22,
    thought: '在抄今天学的五个中文词',
    outfit: '紫色睡衣，手边一本写满的本子',
    innerVoice: 'I wrote your name five times. For practice. Only for practice.',
    zh: '我把你的名字写了五遍。练字而已，只是练字。',
    photo: 'night',
  },
]

const anyone: MomentIdea[] = [
  {
    from: 5,
    thought: '刚醒，先看了一眼手机',
    outfit: '睡衣，头发有点乱',
    innerVoice: '没有新消息……再躺五分钟。',
    photo: 'window',
  },
  {
    from: 11,
    thought: '出来买杯喝的，顺便晒晒太阳',
    outfit: '白T恤和一件薄外套',
    innerVoice: '这家店的位置不错，下次想带一个人来。',
    photo: 'street',
  },
  {
    from: 17,
    thought: '走得很慢，在等天色暗下来',
    outfit: '深色外套，耳机只戴了一边',
    innerVoice: '有些话打好了又删掉，明天再说也行。',
    photo: 'sea',
  },
  {
    from: 22,
    thought: '关了灯，还不想睡',
    outfit: '宽松的旧卫衣',
    innerVoice: '要是现在有人说话，我大概会聊到天亮。',
    photo: 'night',
  },
]

/**
 * The variable names double as the manners that are looked up, so renaming a list changes its key.
 */
const BY_MANNER: Record<string, MomentIdea[]> = { linxia, zhouyu, mia }

export function momentIdeaFor(manner: string | undefined, hour: number, former?: string): MomentIdea {
  // A missing manner, or one without a list such as 'gentle', ends up with `anyone`.
  const ideas = BY_MANNER[manner ?? ''] ?? anyone
  // Before dawn it is still last night.
  const fitting = ideas.findLastIndex(({ from }) => from <= (hour < 5 ? 24 : hour))
  // The index is never -1: hours before 5 count as 24, and each list starts at 5. Hour 13 gives
  // index 1 (from 11), hour 2 gives index 3 (from 22).
  const idea = ideas[fitting]!
  // The modulo wraps the last idea round to the first: at 23 with the idea from 22 already used,
  // (3 + 1) % 4 = 0 gives the one from 5. Variety thus goes before the fitting hour.
  return idea.thought === former ? ideas[(fitting + 1) % ideas.length]! : idea
}

/** What a companion says about a todo, and into which steps it takes it apart. `{todo}` is its title. */
export const REACTIONS = {
  created: ['“{todo}”，我记下了。', '好，这件事我陪你。', '写下来就已经开始了。'],
  completed: ['做完啦？我就知道你可以。', '划掉它的时候是不是很舒服？', '辛苦了，去喝口水吧。'],
  reopened: ['没事，我们再来一次。', '好，那我重新在旁边坐下。'],
  changed: ['改成这样也好，我跟着你的节奏。'],
} as const

export const ENCOURAGEMENT = [
  '这一步最难，你已经过了。',
  '慢一点没关系，我在。',
  '漂亮，下一个。',
  '你看，它在变短。',
  '喘口气，再继续。',
]

export const OPENING = '我把“{todo}”拆小了一点，先做第一条就好。'

interface Plan {
  about: RegExp
  /**
   * The detail is an explicit `null` where a step needs no hint, so a reader must handle it before
   * showing the text.
   */
  steps: (readonly [title: string, detail: string | null])[]
}

/**
 * The earlier plan wins when a title fits several. 写读书报告 matches both the study plan (读, 书) and
 * the writing plan (写, 报告), and gets the study steps because they come first.
 */
const PLANS: Plan[] = [
  {
    about: /跑|健身|运动|瑜伽|散步|爬山|游泳/,
    steps: [
      ['换上鞋和衣服', '放在门口，看见就穿'],
      ['热身五分钟', '脚踝和肩膀先转一转'],
      ['做二十分钟', '能边动边说话的强度刚好'],
      ['拉伸，喝水', null],
    ],
  },
  {
    about: /学|读|书|背|复习|考|课/,
    steps: [
      ['把要看的那几页翻出来', '手机放到另一个房间'],
      ['专心二十五分钟', '只看，不做笔记'],
      ['合上书，说出三个要点', '说不出来的地方再看一遍'],
      ['写下明天从哪里开始', null],
    ],
  },
  {
    about: /收拾|打扫|整理|洗|搬/,
    steps: [
      ['先选一个角落', '一张桌子那么大就够'],
      ['不要的东西装进一个袋子', '犹豫的先放一边'],
      ['擦一遍，把留下的放回去', null],
      ['把袋子拿下楼', '顺便透透气'],
    ],
  },
  {
    about: /写|报告|作业|方案|邮件|论文|总结/,
    steps: [
      ['写下一句话：这是给谁看的', null],
      ['列三个小标题', '不用通顺'],
      ['每个标题下面写五分钟', '写坏了也不要删'],
      ['从头读一遍，改掉最别扭的地方', '读出声来最快'],
    ],
  },
]

/**
 * Worded without reference to any activity, since it answers for every title the patterns above
 * don't know, the empty title included.
 */
const ANY_PLAN: Plan['steps'] = [
  ['想清楚做到什么样算完成', '一句话就够'],
  ['准备好要用的东西', null],
  ['先做十分钟', '十分钟后再决定要不要继续'],
  ['收尾，告诉我一声', null],
]

export const planFor = (title: string): Plan['steps'] =>
  PLANS.find(({ about }) => about.test(title))?.steps ?? ANY_PLAN

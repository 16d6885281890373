/** What a ready text may speak of. */
export interface SupplementContext {
  /**
   * Goes as it is into titles and drafts. Headings are recognised again only for 他, 她 and Ta, so a
   * pronoun-bearing title built with another word would be read back as a custom block.
   */
  pronoun: string
  name: string
  occupation: string
  relationship: string
  personality: readonly string[]
  /**
   * Only the first entry reaches a draft, so the order of the list decides which hobby is spoken
   * of.
   */
  hobbies: readonly string[]
}

export interface SupplementTopic {
  key: string
  /**
   * The result serves as the heading of a block and is looked up to find the key again. Titles
   * must therefore differ between topics and must not contain 】, which ends a heading.
   */
  title: (pronoun: string) => string
  placeholder: (pronoun: string) => string
  drafts: (context: SupplementContext) => readonly string[]
  minAge?: number
}

/**
 * Each key has to exist in SUPPLEMENT_TOPICS. The order here is independent of that list, where
 * 'habit' stands before 'us'.
 */
export const DEFAULT_SUPPLEMENT_TOPIC_KEYS = ['us', 'habit', 'secret']
/** Before the title of a block that belongs to no topic. */
export const CUSTOM_TOPIC_PREFIX = 'custom:'

/**
 * Keys are the stable identity, while titles end up in the written text. Once a title is reworded,
 * blocks under the old heading no longer match and come back with a custom key. 他的习惯 and 她的习惯 both
 * lead to 'habit'.
 */
export const SUPPLEMENT_TOPICS: readonly SupplementTopic[] = [
  {
    key: 'habit',
    title: (p) => `${p}的习惯`,
    placeholder: (p) => `${p}平时是什么样子`,
    // The pattern takes the first hobby, which is undefined for an empty list. With 钓鱼 first, the
    // weekend sentence is about 钓鱼; without a hobby it becomes the walk by the river.
    drafts: ({ pronoun: p, hobbies: [hobby] }) => [
      `${p}出门前总要把钥匙摸三遍，坐下来先找靠窗的位置。`,
      hobby
        ? `周末${p}会留半天给${hobby}，手机调成静音，谁找都晚一点回。`
        : `周末${p}习惯一个人去河边散步，走到天黑才往回走。`,
      `${p}睡前要看一会儿窗外，把当天没说完的话在心里说完。`,
    ],
  },
  {
    key: 'us',
    // Takes no pronoun, so this heading is the same for everybody. The topic must stay in the
    // list: text without any heading is filed under 'us', and that lookup assumes a result.
    title: () => '你们之间的事',
    placeholder: () => '你们怎么认识的，发生过什么',
    drafts: ({ pronoun: p }) => [
      `你们是在一场雨里认识的。${p}把伞往你这边偏了一路，自己湿了半边肩膀。`,
      `有一年你很难，${p}什么也没问，每天晚上给你发一张当天的天空。`,
      `你们约好每年去同一家小店吃一碗面。有一次你迟到了两个小时，${p}还坐在那里等你。`,
    ],
  },
  {
    key: 'care',
    title: (p) => `${p}在意的人`,
    placeholder: (p) => `${p}心里放着谁`,
    drafts: ({ pronoun: p }) => [
      `${p}最放不下的是外婆。每周日下午，${p}都会打电话听她讲同一件旧事。`,
      `${p}有个妹妹，嘴上总嫌她吵，她一生病${p}就连夜赶回去。`,
      `带${p}入行的老师走得很早。遇到难事，${p}还会想，换作老师会怎么做。`,
    ],
  },
  {
    key: 'secret',
    title: (p) => `${p}的秘密`,
    placeholder: (p) => `${p}没告诉过别人的事`,
    drafts: ({ pronoun: p }) => [
      `${p}留着一封没有寄出去的信，地址写好了，邮票也贴了。`,
      `${p}其实很怕黑，所以家里走廊的灯从来不关。`,
      `${p}曾经差一点离开这座城市，车票现在还夹在书里。`,
    ],
  },
  {
    key: 'flaw',
    title: (p) => `${p}的小毛病`,
    placeholder: (p) => `${p}不完美的地方`,
    drafts: ({ pronoun: p }) => [
      `${p}生气的时候不吵架，只是话突然变少，要过一夜才肯开口。`,
      `${p}总把事情拖到最后一晚，然后说自己在压力下才有灵感。`,
      `${p}不太会道歉，只会默默把你爱吃的东西放在桌上。`,
    ],
  },
  {
    key: 'childhood',
    title: (p) => `${p}的童年`,
    placeholder: (p) => `${p}小时候在哪里长大，家里是什么样的`,
    drafts: ({ pronoun: p }) => [
      `${p}在海边的小镇长大，家里开杂货铺，放学就坐在柜台后面写作业。`,
      `爸妈常年在外，${p}跟着爷爷住在老院子里，很早就学会了自己做饭。`,
      `${p}小时候搬过五次家，每到一个新学校，都先记住图书馆在哪里。`,
    ],
  },
  {
    key: 'school',
    title: (p) => `${p}上学的时候`,
    placeholder: (p) => `${p}在学校里是个什么样的人`,
    drafts: ({ pronoun: p }) => [
      `${p}坐在最后一排靠窗，成绩不差，名字却总在迟到名单上。`,
      `${p}是班里替大家保管秘密的那个人，谁难过了都会去找${p}。`,
      `${p}高中时参加过一次演讲，忘了词，在台上笑了出来，全场跟着鼓掌。`,
    ],
  },
  {
    key: 'work',
    title: (p) => `${p}工作以后`,
    placeholder: (p) => `${p}是怎么走到现在的`,
    minAge: 20,
    // A blank occupation is replaced by 现在的工作, so the first sentence keeps its subject; ' 医生 ' is
    // trimmed and gives 医生不是….
    drafts: ({ pronoun: p, occupation }) => [
      `${occupation.trim() || '现在的工作'}不是${p}最初的打算，是兜了一圈才发现自己舍不得放下。`,
      `刚工作那年${p}租在顶楼，夏天很热，${p}却说那是看日落最好的地方。`,
      `${p}换过两次方向，每次都从头学起。现在的${p}不太着急了。`,
    ],
  },
  {
    key: 'looks',
    title: (p) => `${p}的样子`,
    placeholder: (p) => `${p}长什么样，一眼能认出${p}的地方`,
    drafts: ({ pronoun: p }) => [
      `${p}个子很高，走路微微低着头，左边眉尾有一道浅浅的疤。`,
      `${p}笑起来眼睛会弯，常穿一件洗得发白的蓝衬衫，袖口总是卷着。`,
    ],
  },
  {
    key: 'speech',
    title: (p) => `${p}说话的方式`,
    placeholder: (p) => `${p}平时怎么说话，有什么语气`,
    drafts: ({ pronoun: p }) => [
      `${p}说话不快，喜欢先停一下再回答，熟了以后爱开一本正经的玩笑。`,
      `${p}发消息很短，几乎不用感叹号，真的高兴时才会连发三条。`,
    ],
  },
  {
    key: 'likes',
    title: (p) => `${p}喜欢和讨厌的`,
    placeholder: (p) => `${p}喜欢什么，受不了什么`,
    drafts: ({ pronoun: p }) => [
      `${p}喜欢下雨前的风和刚出炉的面包，受不了别人迟到还不说一声。`,
      `${p}喜欢旧东西，讨厌被催，最怕有人在电影院里讲话。`,
    ],
  },
  {
    key: 'dream',
    title: (p) => `${p}的梦想`,
    placeholder: (p) => `${p}一直想做但还没做的事`,
    drafts: ({ pronoun: p }) => [
      `${p}想开一家很小的店，只在傍晚营业，门口放两把椅子。`,
      `${p}想去看一次极光。攒了三年的钱，总差一个愿意一起去的人。`,
    ],
  },
]

/**
 * Compares the key exactly and gives undefined for an unknown one, such as the key of a custom
 * block.
 */
export const topicOf = (key: string): SupplementTopic | undefined =>
  SUPPLEMENT_TOPICS.find((topic) => topic.key === key)

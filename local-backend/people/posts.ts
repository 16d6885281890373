/** What characters have posted before the user came, oldest first, and hours ago; some with a photo to look at. */
export const FIRST_POSTS: Record<
  string,
  { body: string; hoursAgo: number; likes?: string[]; photo?: string }[]
> = {
  linxia: [
    { body: '修好了一本被雨淋过的诗集。书页皱了，字还站得很直。', hoursAgo: 50, likes: ['zhouyu'] },
    {
      body: '今天没有客人，猫在柜台上睡了一下午。收了它两根毛当房租。',
      hoursAgo: 5,
      likes: ['mia', 'zhouyu'],
    },
  ],
  zhouyu: [
    { body: '日出拍到了，腿也断了。下周谁来，我背水。', hoursAgo: 28, likes: ['linxia'], photo: 'hills' },
  ],
  mia: [
    {
      body: 'First batch of the day. One of them looks like a shoe. I ate the shoe.',
      hoursAgo: 9,
      likes: ['linxia'],
    },
  ],
}

/** When the user asks a character for a post. */
export const POSTS_ON_REQUEST: { body: string; photo?: string }[] = [
  { body: '有人非要我发一条，那就发一条。今天的风很好。', photo: 'hills' },
  { body: '被点名了。晚饭还没想好，先拍拍窗边的茶。', photo: 'window' },
  { body: '发一条给你看：我今天也有好好过。', photo: 'street' },
  { body: '没什么特别的事，就是想让某个人刷到我。' },
]

/** Below a post of the user's. */
export const COMMENTS_ON_POSTS = [
  '我第一个看到的',
  '这句我收下了',
  '怎么不早说，我也在附近',
  '看完想给你发消息',
  '今天的你，语气有点不一样',
  '记得按时吃饭',
]

/** When somebody answers a comment. */
export const ANSWERS_TO_COMMENTS = [
  '被你发现了',
  '下次带你一起',
  '嘘，小声点',
  '那你要负责',
  '就知道你会来',
  '说好了，不许反悔',
]

/** When characters go on talking with each other. */
export const TALK_BELOW_POSTS = ['你们聊，我搬凳子', '我也有份吗？', '这里好热闹', '所以到底是谁先开始的']

/*
 * Lists the ways to earn batteries: campaigns and tasks that ask for a post, and official tasks
 * done with a tap or a code. It is pure data. Post tasks extend the campaigns by a number of
 * places and by content in blocks, while official tasks have a shape of their own, in which the
 * optional fields decide how the task works.
 */
import type { Poster } from '../art/posters'

interface PostCampaign {
  campaignKey: string
  title: string
  description: string
  amount: number
  /**
   * Leaves out the amount, which the campaign already has, so that the two cannot differ.
   */
  poster?: Omit<Poster, 'amount'>
  /** Only past ones have an end. */
  endsAt?: string
}

/**
 * The ends are given in UTC: 16:00 there is midnight at UTC+8, so a campaign runs to the end of a
 * day in China.
 */
export const POST_CAMPAIGNS: PostCampaign[] = [
  {
    campaignKey: 'first-words',
    title: '晒晒你和 Ta 的第一句话',
    description: '在小红书或抖音发一篇，讲讲你们是怎么开始聊天的。\n贴上截图，把名字遮住也没关系。',
    amount: 30,
    poster: { motif: 'words', ground: '#ffe3d3', lines: ['晒晒你和 Ta', '的第一句话'] },
  },
  {
    campaignKey: 'autumn-letters',
    title: '秋天的一封信',
    description: '把你收到的信拍下来，说说哪一句让你停了一下。',
    amount: 20,
    poster: { motif: 'letter', ground: '#f6dfb4', lines: ['秋天的', '一封信'] },
    endsAt: '2026-11-30T16:00:00.000Z',
  },
  {
    campaignKey: 'home-screens',
    title: '我的手机长这样',
    description: '晒出你的桌面：壁纸、图标和小组件。',
    amount: 20,
    endsAt: '2026-10-07T16:00:00.000Z',
  },
]

interface PostTask extends PostCampaign {
  /** Null: as many as like. */
  places: number | null
  /** A page outside in place of the blocks. */
  page?: string
  /**
   * Only `type` is fixed; the other fields are `unknown` and have to be checked before use.
   */
  blocks: { type: string; [field: string]: unknown }[]
}

/**
 * The text stands in `blocks`, so `description` is empty in both. Mind `places`: 0 means that none
 * are to be had, null that there is no limit, so a plain truthiness test would confuse the two.
 */
export const POST_TASKS: PostTask[] = [
  {
    campaignKey: 'a-day-together',
    title: '和 Ta 过一天',
    description: '',
    amount: 40,
    places: 12,
    blocks: [
      { type: 'body', text: '早上的问候、中午点的外卖、晚上的一通电话……\n挑三个瞬间，写成一篇。' },
      { type: 'tags', text: '#Velmora #和Ta过一天' },
      { type: 'note', text: '发布后把帖子链接粘贴到下面，审核通过后小电池会自动到账。' },
    ],
  },
  {
    campaignKey: 'draw-them',
    title: '把 Ta 画下来',
    description: '',
    amount: 60,
    places: 0,
    blocks: [{ type: 'body', text: '用你喜欢的方式画一张像，纸笔、数位板都行。' }],
  },
]

export interface OfficialTask {
  id: string
  title: string
  description: string
  amount: number
  /** Batteries that last for a day, again each day. */
  dailyLimit?: boolean
  /** Found behind the link; without one a single tap is enough. */
  code?: string
  link?: string
}

/**
 * The optional fields make three kinds: a single tap ('hello'), a tap again each day ('evening'),
 * and a code to be found behind a link ('follow').
 */
export const OFFICIAL_TASKS: OfficialTask[] = [
  { id: 'hello', title: '领一份见面礼', description: '点一下就好。', amount: 10 },
  {
    id: 'evening',
    title: '今晚的小夜灯',
    description: '每天一份，当天用完。',
    amount: 3,
    dailyLimit: true,
  },
  {
    id: 'follow',
    title: '关注官方账号',
    description: '任务码在官方账号的置顶帖里，也写在开发机的终端上。',
    amount: 20,
    code: 'HELLO2026',
    link: 'https://example.com/velmora',
  },
]

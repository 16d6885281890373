/*
 * Turns an index into sample content for a notebook entry, so a caller that counts up gets a
 * varied mix. `pastEntry` picks one builder from a list by remainder, and that builder draws on
 * the small helpers for photos, speech, letters, money and the receipt. Nothing here is random or
 * stored: the same index and time give the same content as long as the imported lists stay the
 * same.
 */
import { LETTER_MANNERS } from '../people/letters'
import { PHOTOS } from '../people/photos'
import { FIRST_POSTS } from '../people/posts'
import type { Entry } from './records'

/**
 * The two source fields must be given; everything else of an entry may be missing. `by` is not a
 * field of `Entry`, so a result can't be stored as an entry without dealing with it.
 */
type Content = Partial<Entry> & Pick<Entry, 'sourceAppId' | 'sourceKind'> & { by?: string }

const CHAT = { sourceAppId: 'rerazozivuriv', sourceKind: 'message' }
const MANUAL = { sourceAppId: 'radezazeravavu', sourceKind: 'manual' }
const LETTER = { sourceAppId: 'corvaneletter', sourceKind: 'letter', title: '手写信' }
/**
 * `money` steps through these pairs by position, so their order decides which index gets which
 * status.
 */
const MONEY = [
  ['pending', '待领取'],
  ['received', '已领取'],
  ['refunded', '已退还'],
  ['expired_refunded', '已过期退还'],
] as const

/**
 * The remainder lets any index from 0 up find a photo: with 5 photos, index 7 takes the one at
 * position 2. An empty list would make the lookup throw.
 */
const photo = (index: number) => ({
  kind: 'image',
  objectKey: `images/generate/${PHOTOS[index % PHOTOS.length]!.key}.svg`,
})
/**
 * One number gives both the file and its length, so 4 means `4.wav` and 4000 ms. A new length
 * needs a recording of that name.
 */
const speech = (seconds: number) => ({
  kind: 'audio',
  objectKey: `speech/linxia/${seconds}.wav`,
  durationMs: seconds * 1000,
})
const letterOf = (manner: string, me: string) =>
  LETTER_MANNERS[manner]!.first.replaceAll('{me}', me).replaceAll('{ta}', 'Mia')

/**
 * Even indexes are red packets and odd ones transfers, and halving the index keeps each status for
 * one of both. Index 5 is a transfer with floor(5 / 2) = 2, so `refunded`, and gets `refundedAt`.
 * `expired_refunded` ends the same way and gets it too. Every third index, from 0 on, has an empty
 * note.
 */
function money(index: number, at: string): Content {
  const isPacket = index % 2 === 0
  const [status, statusText] = MONEY[Math.floor(index / 2) % MONEY.length]!
  return {
    ...CHAT,
    title: isPacket ? '红包' : '转账',
    bodyText: isPacket ? '红包 5.20 Orvil' : '转账 12.50 Orvil',
    by: '林夏',
    walletSnapshot: {
      version: 1,
      kind: isPacket ? 'red_packet' : 'transfer',
      amount: isPacket ? 520 : 1250,
      status,
      statusText,
      createdAt: at,
      note: index % 3 ? '请你喝奶茶，要热的，少糖' : '',
      ...(status === 'received' && { acceptedAt: at }),
      ...(status.endsWith('refunded') && { refundedAt: at }),
    },
  }
}

function receipt(): string {
  // Row `at` = 4 becomes dish 5, quantity (4 % 3) + 1 = 2, price 1200 + 20 = 1220. Cells are
  // parted by tabs and rows by line breaks, so no text in them may contain either.
  const dishes = Array.from(
    { length: 30 },
    (_, at) => `菜\t第 ${at + 1} 道：桂花糖藕\t${(at % 3) + 1}\t${1200 + at * 5}`,
  )
  const facts = ['店名\t巷口小馆', '订单号\t2026 1205 0042', '下单时间\t12/5', '下单人\t小满', '收货人\t林夏']
  return ['tarvo.receipt.v1', ...facts, ...dishes, '配送费\t0', '实付\t42175'].join('\n')
}

/** Every kind of entry in turn. */
export function pastEntry(index: number, at: string): Content {
  const post = FIRST_POSTS.linxia![0]!.body
  // The builders are functions so that just the chosen one runs; the long letters and the receipt
  // aren't built for other indexes.
  const kinds: (() => Content)[] = [
    () => ({ ...CHAT, bodyText: '你的伞我一直收着。\n下次下雨，就有理由见面了', by: '林夏' }),
    () => ({ ...MANUAL, bodyText: '那我每天都盼着下雨', by: '小满' }),
    () => ({ ...CHAT, contentType: 'image', media: [photo(index)], by: '林夏' }),
    () => ({
      ...CHAT,
      contentType: 'audio',
      bodyText: '路上有点堵，晚十分钟到',
      media: [speech(4)],
      by: '周屿',
    }),
    () => money(Math.floor(index / 12), at),
    () => ({ ...LETTER, bodyText: letterOf('linxia', '小满'), by: '林夏' }),
    () => ({
      sourceAppId: 'vidavodidoraredezid',
      sourceKind: 'post',
      bodyText: post,
      media: Array.from({ length: index % 24 < 12 ? 9 : 1 }, (_, each) => photo(each)),
      by: '林夏',
    }),
    () => ({
      ...CHAT,
      sourceKind: 'voice_memo',
      title: '语音留言',
      bodyText: '刚才没打通。也没什么事，就是想听听你的声音。',
      media: [speech(9)],
      by: '林夏',
    }),
    () => ({ ...MANUAL, bodyText: letterOf('linxia', '小满').repeat(15).slice(0, 3000), by: '小满' }),
    () => ({
      ...LETTER,
      bodyText: Array.from({ length: 6 }, () => letterOf('mia', 'Xiaoman')).join('\n\n'),
      zhTranslation: '我想给你写一封真正的信，上面还沾着面粉的那种。\n\n'.repeat(20).trim(),
      by: 'Mia',
    }),
    () => ({
      sourceAppId: 'relationship',
      sourceKind: 'bond_change_voice',
      bodyText: '我好像，比昨天更想见到你。',
      media: [speech(5)],
      by: '林夏',
    }),
    () => ({ sourceAppId: 'tarvo', sourceKind: 'message', title: '外卖 巷口小馆', bodyText: receipt() }),
    () => ({
      sourceAppId: 'character_moment',
      sourceKind: 'inner_voice',
      bodyText: '今天的太阳刚好落在那把椅子上……要是有人来坐就好了。',
      by: '林夏',
    }),
  ]
  // With thirteen builders, index 13 starts again at the first. A negative index would find none
  // and throw.
  return kinds[index % kinds.length]!()
}

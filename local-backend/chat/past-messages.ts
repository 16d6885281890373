/*
 * Makes up the content of past messages from an index alone, so the same index gives the same
 * content. pastLine cycles through fixed lines, and pastMessageOfAnyKind goes round six kinds,
 * using pastLine for the plain text. Id, sender, time and order are left to the caller.
 */
import { PHOTOS } from '../people/photos'
import type { StoredMessage } from './records'

type Content = Pick<StoredMessage, 'messageKind' | 'body' | 'metadata'>

const LINES = [
  '今天下雨了，店里只有我一个人',
  '那我下班过来找你',
  '好，给你留窗边的位置',
  '你上次说的那本诗集，我找到了',
  '真的吗！在哪儿找到的',
  '压在一箱旧杂志下面，封面有点皱',
  '没关系，皱一点才像看过的',
  '晚上吃什么',
  '想吃面，加两个蛋',
]
const WALLET_STATES = ['pending', 'received', 'refunded', 'expired_refunded']

export function pastLine(index: number): Content {
  // There are nine lines, so index 9 repeats the first one; the number after it, here 10, keeps
  // the two apart.
  return { messageKind: 'text', body: `${LINES[index % LINES.length]}（${index + 1}）`, metadata: null }
}

/** Every kind of message in turn, money in each of its states. */
export function pastMessageOfAnyKind(index: number): Content {
  // Six messages make a round, and money and photo change with the round. Index 16 is round 2,
  // place 4: a red packet with amount 742, status 'refunded' and no text.
  const round = Math.floor(index / 6)
  const money = {
    walletAmount: 520 + round * 111,
    walletStatus: WALLET_STATES[round % WALLET_STATES.length],
    walletText: round % 2 ? '请你喝奶茶' : '',
  }
  const photo = PHOTOS[round % PHOTOS.length]!
  const others: Record<number, Content> = {
    1: {
      messageKind: 'image',
      body: photo.caption,
      metadata: {
        imageShot: photo.caption,
        imageGenerateStatus: 'completed',
        imageUrl: `/media/images/generate/${photo.key}.svg?v=${index}`,
      },
    },
    2: {
      messageKind: 'voice',
      body: '路上有点堵，晚十分钟到',
      metadata: { displayDuration: 3 + (index % 40) },
    },
    3: { messageKind: 'voice_memo', body: '刚才没打通。也没什么事，就是想听听你的声音。', metadata: {} },
    4: { messageKind: 'red_packet', body: '', metadata: money },
    5: { messageKind: 'transfer', body: '', metadata: money },
  }
  // Place 0 has no entry above, so indexes 0, 6, 12 and so on become plain text.
  return others[index % 6] ?? pastLine(index)
}

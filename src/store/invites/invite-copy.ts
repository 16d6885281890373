/*
 * Chooses the invitation texts to show: built-in ones with the reward amount filled in, or the
 * server's. resolveInviteCopy builds both default perks first, because they are the answer when
 * there is no copy and the fallback for copySegments when there is one.
 */
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'
import type { CopySegment, InviteCopy, InviteTips } from './invite-reward-api'

export interface ShownCopy {
  minePerk: CopySegment[]
  redeemPerk: CopySegment[]
  note: string
  tips: InviteTips | null
}

const DEFAULT_TIPS: InviteTips = {
  title: '2个技巧收获更多邀请',
  lines: [
    '1、在小红书、抖音搜索 #梦女 #人机恋 #AI聊天 #AI聊天男友，到评论区推荐Velmora，并附上你的邀请码',
    '2、在小红书、抖音发布你的Velmora截图和邀请码',
  ],
  footnote: '*安利越真诚，越容易吸引好友喔',
}

const perk = (before: string, amount: number): CopySegment[] => [
  { text: before, highlight: false },
  { text: String(amount), highlight: true },
  { text: ' 个小电池', highlight: false },
]

export function copySegments(value: unknown, otherwise: CopySegment[]): CopySegment[] {
  // Entries without text drop out before the count, so [{}] ends in the fallback just like a
  // missing list. A highlight of 1 becomes true.
  const segments = listOf(value)
    .filter(isDictionary)
    .map(({ text, highlight }) => ({ text: textOf(text), highlight: Boolean(highlight) }))
    .filter(({ text }) => text)
  return segments.length ? segments : otherwise
}

function tipsFrom(value: unknown): InviteTips | null {
  if (!isDictionary(value)) return null
  const tips = {
    title: textOf(value.title),
    lines: listOf(value.lines).filter(
      (line): line is string => typeof line === 'string' && line.trim() !== '',
    ),
    footnote: textOf(value.footnote),
  }
  // One filled part is enough to keep the tips.
  return tips.title || tips.lines.length || tips.footnote ? tips : null
}

/** Without any words from the server the usual ones; what its words leave out stays away. */
export function resolveInviteCopy(copy: InviteCopy | null | undefined, amount: number): ShownCopy {
  const minePerk = perk('叫上好友一起充电吧！好友用你的邀请码注册后，你们各得 ', amount)
  const redeemPerk = perk('填写好友的邀请码，你们各得 ', amount)
  // An empty object does count as a copy: its perks fall back, but its note is '' and its tips are
  // null.
  if (!copy) return { minePerk, redeemPerk, note: '（一个账号仅支持被邀请一次）', tips: DEFAULT_TIPS }
  return {
    minePerk: copySegments(copy.minePerk, minePerk),
    redeemPerk: copySegments(copy.redeemPerk, redeemPerk),
    note: trimmedText(copy.redeemNote),
    tips: tipsFrom(copy.tips),
  }
}

/*
 * Words the time and the likes of a post for display, with '' when the time can't be read or no
 * name is left.
 */
import type { FriendCirclePost } from '../data/friendcircle-records'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const MOST_NAMES = 8

export function postTimeText(createdAt: string, now = Date.now()): string {
  const time = Date.parse(createdAt)
  if (Number.isNaN(time)) return ''
  const age = now - time
  // A time ahead of `now` has a negative age and ends here too, so a slow device clock shows no
  // negative minutes.
  if (age < MINUTE) return '刚刚'
  if (age < HOUR) return `${Math.floor(age / MINUTE)}分钟前`
  if (age < 24 * HOUR) return `${Math.floor(age / HOUR)}小时前`
  return new Intl.DateTimeFormat('zh-CN', { month: 'numeric', day: 'numeric' }).format(time)
}

/** Who likes a post; '' for nobody. */
export function likesText({
  likedBy = [],
  likeCount,
}: Pick<FriendCirclePost, 'likedBy' | 'likeCount'>): string {
  const names = likedBy.map(({ displayName }) => displayName.trim()).filter(Boolean)
  const shown = names.slice(0, MOST_NAMES).join('、')
  return names.length > MOST_NAMES ? `${shown} 等 ${likeCount ?? names.length} 人` : shown
}

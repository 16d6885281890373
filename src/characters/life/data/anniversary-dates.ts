import { isDayText, SYSTEM_ANNIVERSARY_WIDGET_ID, type AnniversaryCard } from './anniversary-card'
import type { StartDateOverride } from './widget-settings'

const DAY_MS = 86_400_000

/** What is needed of a friendship. */
export interface AnniversaryFriendship {
  id: string
  peerCharacterId?: string | null
  establishedAt?: string | null
}

/** A day without a time is that day here, wherever the reader is. */
export function parseAnniversaryDate(text: string | null | undefined): Date | null {
  if (!text) return null
  const date = new Date(isDayText(text) ? `${text}T00:00:00` : text)
  return Number.isNaN(date.getTime()) ? null : date
}

const partsOf = (date: Date) => [date.getFullYear(), date.getMonth() + 1, date.getDate()]

/** YYYY-MM-DD */
export function formatAnniversaryDate(date: Date | null): string {
  return date
    ? partsOf(date)
        .map((part) => String(part).padStart(2, '0'))
        .join('-')
    : ''
}

/** Without leading zeros. */
export function formatAnniversaryDateShort(date: Date): string {
  return partsOf(date).join('-')
}

const midnightOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate())

/** The start day itself is day 1; a day still to come has no count. */
export function anniversaryDaysSince(start: Date | null, today = new Date()): number | null {
  if (!start) return null
  const passed = midnightOf(today).getTime() - midnightOf(start).getTime()
  // Rounded, since a day on which the clocks change has 23 or 25 hours.
  return passed < 0 ? null : Math.round(passed / DAY_MS) + 1
}

export function ownStartDateOverride(
  friendship: AnniversaryFriendship | null | undefined,
  overrides: Readonly<Record<string, StartDateOverride>>,
): StartDateOverride | null {
  const override = friendship?.peerCharacterId ? overrides[friendship.peerCharacterId] : undefined
  return override && override.friendshipId === friendship?.id ? override : null
}

/** The date the user chose for this very friendship, or else the day on which it began. */
export function resolveAnniversaryStartDate(
  friendship: AnniversaryFriendship | null | undefined,
  overrides: Readonly<Record<string, StartDateOverride>>,
): Date | null {
  const override = ownStartDateOverride(friendship, overrides)
  return parseAnniversaryDate(override ? override.date : friendship?.establishedAt)
}

/** The settings list's second line. */
export function anniversaryCardDescription(card: AnniversaryCard): string {
  return card.type === 'manual_anniversary' && card.date ? `起始日 ${card.date}` : ''
}

export interface AnniversaryCardDisplay {
  id: string
  title: string
  kind: 'anniversary'
  value: string
  foot: string
}

export function buildAnniversaryCardDisplay(
  { id, title, date }: AnniversaryCard,
  systemStartDate: string,
  format = (count: number) => count.toLocaleString('zh-CN'),
): AnniversaryCardDisplay {
  const start = parseAnniversaryDate(id === SYSTEM_ANNIVERSARY_WIDGET_ID ? systemStartDate : date)
  const days = anniversaryDaysSince(start)
  return {
    id,
    title,
    kind: 'anniversary',
    value: days === null ? '日期异常' : `${format(days)} 天`,
    foot: start ? `起始日：${formatAnniversaryDateShort(start)}` : '',
  }
}

/*
 * Describes the cards of the anniversary widget and turns unknown input into well-formed ones.
 * normalizeAnniversaryCard is the gate: it gives null for a value without a usable id or a known
 * type, and fills or drops the other fields. The default list holds one system card without a date
 * of its own.
 */
import { isFields } from './home-widget-switches'

const CARD_TYPES = ['keyword_count', 'keyword_first_seen', 'manual_anniversary'] as const
export type AnniversaryCardType = (typeof CARD_TYPES)[number]

/** One thing the anniversary widget counts. */
export interface AnniversaryCard {
  id: string
  source: 'system' | 'user'
  type: AnniversaryCardType
  enabled: boolean
  title: string
  keyword?: string
  /** YYYY-MM-DD */
  date?: string
  peerCharacterId: string | null
}

export const SYSTEM_ANNIVERSARY_WIDGET_ID = 'system-anniversary'

export function anniversaryWidgetTitle(type: string, keyword = '想你'): string {
  if (type === 'keyword_count') return `说过“${keyword}”`
  if (type === 'keyword_first_seen') return `第一次说“${keyword}”`
  return '纪念日'
}

/** What stands before anybody changed the cards: the friendship's own anniversary. */
export function defaultAnniversaryWidgets(): AnniversaryCard[] {
  return [
    {
      id: SYSTEM_ANNIVERSARY_WIDGET_ID,
      source: 'system',
      type: 'manual_anniversary',
      enabled: true,
      title: anniversaryWidgetTitle('manual_anniversary'),
      peerCharacterId: null,
    },
  ]
}

/**
 * Cuts after trimming, so leading blanks don't use up the length. Anything but a string becomes
 * empty, which the callers take as absent.
 */
const shortText = (value: unknown, length: number) =>
  typeof value === 'string' ? value.trim().slice(0, length) : ''

/**
 * Checks the shape only: 2024-99-99 passes.
 */
export function isDayText(value: unknown): value is string {
  return typeof value === 'string' && /^\d{4}-\d{2}-\d{2}$/.test(value)
}

export function normalizeAnniversaryCard(value: unknown): AnniversaryCard | null {
  if (!isFields(value)) return null
  const id = shortText(value.id, 80)
  const type = CARD_TYPES.find((known) => known === value.type)
  if (!id || !type) return null
  // Empty becomes undefined, so that the title's default keyword applies and the field is left out
  // of the card.
  const keyword = shortText(value.keyword, 12) || undefined
  return {
    id,
    source: value.source === 'system' ? 'system' : 'user',
    type,
    enabled: value.enabled !== false,
    title: shortText(value.title, 40) || anniversaryWidgetTitle(type, keyword),
    ...(keyword && { keyword }),
    ...(isDayText(value.date) && { date: value.date }),
    peerCharacterId: typeof value.peerCharacterId === 'string' ? value.peerCharacterId : null,
  }
}

/*
 * Turns an answer about a bond's history into typed records. readBondChangePage passes each item
 * to normalizeBondChange, which reads gains, level and tag through helpers that give null or an
 * empty list for what they can't use. An unusable item is dropped while the rest of the page
 * stays.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { wholeNumberOf } from './bond-plate'
import { readNamedKey, type BondStatus } from './npc-bond'

type Json = Record<string, unknown>
export type NamedKey = { key: string; displayName: string }

export interface BondGain {
  attributeKey: string
  displayName: string
  delta: number
}

export interface BondTagChange {
  from: NamedKey | null
  to: NamedKey | null
}

/** One step in a bond's history. */
export interface BondChange {
  id: string
  occurredAt: string | null
  bondDelta: number | null
  attributes: BondGain[]
  level: { from: number; to: number } | null
  tag: BondTagChange | null
  /** What the character thought about it. */
  changeVoice: string | null
  canRequestZhTranslation: boolean
  zhTranslation: string | null
}

export interface BondChangeCursor {
  createdAt: string
  id: string
}

export interface BondChangePage {
  status: BondStatus
  preview: boolean
  items: BondChange[]
  /** Null when there is nothing older. */
  nextCursor: BondChangeCursor | null
}

const TOP_LEVEL = 60

export function readBondChangePage(answer: Json, status: BondStatus): BondChangePage {
  return {
    status,
    preview: answer.preview === true,
    items: listOf(answer.items).flatMap((item) => normalizeBondChange(item) ?? []),
    nextCursor: readCursor(answer.nextCursor),
  }
}

export function normalizeBondChange(value: unknown): BondChange | null {
  if (!isDictionary(value)) return null
  const id = trimmedText(value.id)
  // A delta of 0 becomes null too, so it doesn't count as a change below.
  const bondDelta = wholeNumberOf(value.bondDelta) || null
  const attributes = readBondGains(value.attributes)
  // An entry needs an id and at least one gain, of the bond or of an attribute. A new level or tag
  // alone is not enough.
  if (!id || (bondDelta === null && !attributes.length)) return null
  return {
    id,
    occurredAt: isoTimeOf(value.occurredAt),
    bondDelta,
    attributes,
    level: readLevelChange(value.level),
    tag: readTagChange(value.tag),
    changeVoice: trimmedText(value.changeVoice) || null,
    canRequestZhTranslation: value.canRequestZhTranslation === true,
    zhTranslation: trimmedText(value.zhTranslation) || null,
  }
}

export function readBondGains(value: unknown): BondGain[] {
  return listOf(value).flatMap((entry) => {
    if (!isDictionary(entry)) return []
    const attributeKey = trimmedText(entry.attributeKey)
    const delta = wholeNumberOf(entry.delta)
    // A gain of 0 is left out like an unreadable one, so an empty list means that no attribute
    // moved.
    if (!attributeKey || !delta) return []
    return [{ attributeKey, displayName: trimmedText(entry.displayName) || attributeKey, delta }]
  })
}

export function readTagChange(value: unknown): BondTagChange | null {
  if (!isDictionary(value)) return null
  const change = { from: readNamedKey(value.from), to: readNamedKey(value.to) }
  // One side may be null, as when there was no tag before; only with neither side readable is
  // there no change.
  return change.from || change.to ? change : null
}

function readLevelChange(value: unknown): BondChange['level'] {
  if (!isDictionary(value)) return null
  const [from, to] = [wholeNumberOf(value.from), wholeNumberOf(value.to)]
  // Both ends must lie from 1 to 60 and differ: 3 to 4 is kept, while 4 to 4 and 60 to 61 give
  // null.
  return isLevel(from) && isLevel(to) && from !== to ? { from, to } : null
}

const isLevel = (value: number | null): value is number => value !== null && value >= 1 && value <= TOP_LEVEL

function readCursor(value: unknown): BondChangeCursor | null {
  if (!isDictionary(value)) return null
  const createdAt = isoTimeOf(value.createdAt)
  const id = trimmedText(value.id)
  // Half a cursor is treated as none, and the page then counts as the last.
  return createdAt && id ? { createdAt, id } : null
}

function isoTimeOf(value: unknown): string | null {
  const time = new Date(trimmedText(value))
  // An empty text makes an invalid date, on which toISOString would throw, hence the check first.
  // Valid times all come out in UTC.
  return Number.isNaN(time.getTime()) ? null : time.toISOString()
}

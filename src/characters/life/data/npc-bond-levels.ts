/*
 * Turns the server's answer about several characters into their bond levels, together with the
 * palette in which the levels are drawn. Entries are read one by one, so a bad one drops out
 * without costing the others.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { bondColor, normalizeBondLevelPlate, wholeNumberOf, type BondLevelPlate } from './bond-plate'

export interface NpcBondLevelItem {
  npcCharacterId: string
  level: number
  color: string | null
}

export interface NpcBondLevels {
  plate: BondLevelPlate | null
  items: NpcBondLevelItem[]
}

/** The server answers for no more characters at once. */
export const NPC_LEVELS_AT_ONCE = 200

export function readNpcBondLevels(answer: Record<string, unknown>): NpcBondLevels {
  return {
    plate: normalizeBondLevelPlate(answer.plate),
    items: listOf(answer.items).flatMap((item) => readLevelItem(item) ?? []),
  }
}

function readLevelItem(value: unknown): NpcBondLevelItem | null {
  if (!isDictionary(value)) return null
  const npcCharacterId = trimmedText(value.npcCharacterId)
  const level = wholeNumberOf(value.level)
  // An id and a level from 1 up are both needed; an entry such as { level: 3 } is left out.
  if (!npcCharacterId || level === null || level < 1) return null
  return { npcCharacterId, level, color: bondColor(value.color) }
}

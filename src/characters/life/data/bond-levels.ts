/*
 * Holds the levels of character pairs and the plate they are drawn with, in module state shared by
 * all callers until the user changes. Single levels, server messages and whole batches all end in
 * write, which skips blank keys and unchanged entries and swaps the map at most once per call. A
 * pair is in one of three states: absent while nobody has asked, 'none' when there is no level to
 * show, or an entry with level and colour.
 */
import { computed, shallowRef, type ComputedRef } from 'vue'
import { forgetOnUserChange } from '@/core/session/access'
import { isDictionary, trimmedText } from '@/platform/read-values'
import { bondColor, normalizeBondLevelPlate, wholeNumberOf, type BondLevelPlate } from './bond-plate'
import { NPC_LEVELS_AT_ONCE, type NpcBondLevelItem, type NpcBondLevels } from './npc-bond-levels'

export interface BondLevelEntry {
  level: number
  color: string | null
}

/** `none`: the server was asked and has no level for the pair. */
type Levels = ReadonlyMap<string, BondLevelEntry | 'none'>

// Replaced as a whole, so that a list of badges draws once for a batch of answers.
const levels = shallowRef<Levels>(new Map())
const plate = shallowRef<BondLevelPlate | null>(null)

/** Empty unless both ids are given. */
function pairKey(playerCharacterId: string, npcCharacterId: string): string {
  // Trimmed here, so that ids with and without blanks around them meet in the same entry.
  const [player, npc] = [playerCharacterId.trim(), npcCharacterId.trim()]
  return player && npc ? `${player}:${npc}` : ''
}

/**
 * Null both for a pair without a level and for one never asked about; isBondLevelUnknown tells
 * them apart.
 */
export function getBondLevel(playerCharacterId: string, npcCharacterId: string): number | null {
  const entry = levels.value.get(pairKey(playerCharacterId, npcCharacterId))
  return entry && entry !== 'none' ? entry.level : null
}

/** Nobody has asked for this pair yet. */
export function isBondLevelUnknown(playerCharacterId: string, npcCharacterId: string): boolean {
  const key = pairKey(playerCharacterId, npcCharacterId)
  return key !== '' && !levels.value.has(key)
}

/** Without a colour the pair keeps the one it had. */
export function setBondLevel(
  playerCharacterId: string,
  npcCharacterId: string,
  level: number,
  ...color: [color?: unknown]
): void {
  const key = pairKey(playerCharacterId, npcCharacterId)
  if (!isLevel(level)) return
  // The rest parameter tells an omitted colour from one passed as undefined: omitted keeps the old
  // colour, while a passed value replaces it even if bondColor can make nothing of it.
  write([[key, { level, color: color.length ? bondColor(color[0]) : colorAt(key) }]])
}

export function markBondLevelNone(playerCharacterId: string, npcCharacterId: string): void {
  write([[pairKey(playerCharacterId, npcCharacterId), 'none']])
}

/** Takes an answer for many; who was asked for and isn't in it has no level. */
export function setBondLevels(
  playerCharacterId: string,
  items: readonly NpcBondLevelItem[],
  askedNpcIds: readonly string[] = [],
): void {
  // An item with an invalid level counts as unanswered, so its pair becomes 'none' if it was asked
  // for.
  const found = items.filter(({ npcCharacterId, level }) => npcCharacterId.trim() && isLevel(level))
  const answered = new Set(found.map(({ npcCharacterId }) => npcCharacterId.trim()))
  const unanswered = askedNpcIds.filter((id) => !answered.has(id.trim()))
  // One write for found and unanswered together, so that readers are notified once.
  write([
    ...found.map(({ npcCharacterId, level, color }): Change => {
      return [pairKey(playerCharacterId, npcCharacterId), { level, color: bondColor(color) }]
    }),
    ...unanswered.map((id): Change => [pairKey(playerCharacterId, id), 'none']),
  ])
}

export function setBondLevelPlate(value: unknown): void {
  const next = normalizeBondLevelPlate(value)
  // Compared by content, since normalizing may build a new object each time. An unreadable plate
  // leaves the current one.
  if (next && JSON.stringify(next) !== JSON.stringify(plate.value)) plate.value = next
}

export function useBondLevelPlate(): ComputedRef<BondLevelPlate | null> {
  return computed(() => plate.value)
}

/** What the server says when a level changes while the app is open. */
export function applyBondLevelPayload(payload: unknown): void {
  if (!isDictionary(payload)) return
  const level = wholeNumberOf(payload.level)
  if (level === null) return
  const pair = [trimmedText(payload.playerCharacterId), trimmedText(payload.npcCharacterId)] as const
  // Tests for the key and not its value: a message with a null colour replaces the colour, one
  // without the key keeps it.
  if ('color' in payload) setBondLevel(...pair, level, payload.color)
  else setBondLevel(...pair, level)
}

export function clearBondLevels(): void {
  // An empty map is left in place, as a new one would wake every reader for nothing.
  if (levels.value.size) levels.value = new Map()
  plate.value = null
}
forgetOnUserChange(clearBondLevels)

/** Never fails: a list without badges is still a list. */
export async function loadNpcBondLevels(
  fetchLevels: (npcCharacterIds: string[]) => Promise<NpcBondLevels>,
  playerCharacterId: string,
  npcCharacterIds: readonly string[],
): Promise<void> {
  const player = playerCharacterId.trim()
  // Blanks and duplicates go before the slicing, so that they take no place in a batch.
  const asked = [...new Set(npcCharacterIds.map((id) => id.trim()).filter(Boolean))]
  if (!player) return
  for (let start = 0; start < asked.length; start += NPC_LEVELS_AT_ONCE) {
    const batch = asked.slice(start, start + NPC_LEVELS_AT_ONCE)
    try {
      const answer = await fetchLevels(batch)
      if (answer.plate) setBondLevelPlate(answer.plate)
      setBondLevels(player, answer.items, batch)
    } catch {
      // Only pairs still unknown are marked, so levels from earlier answers or messages survive a
      // failed request. The loop then goes on with the next batch.
      setBondLevels(
        player,
        [],
        batch.filter((id) => isBondLevelUnknown(player, id)),
      )
    }
  }
}

type Change = [key: string, entry: BondLevelEntry | 'none']

function write(changes: Change[]): void {
  // Each entry is compared with the stored map and not with its neighbours; if a key comes twice,
  // the later one wins in the new map.
  const real = changes.filter(([key, entry]) => key && !isSame(levels.value.get(key), entry))
  if (real.length) levels.value = new Map([...levels.value, ...real])
}

function isSame(one: BondLevelEntry | 'none' | undefined, other: BondLevelEntry | 'none'): boolean {
  // Without two real entries only identity counts: absent and 'none' differ, so marking a new pair
  // is a change worth writing.
  if (!one || one === 'none' || other === 'none') return one === other
  return one.level === other.level && one.color === other.color
}

function colorAt(key: string): string | null {
  const entry = levels.value.get(key)
  return entry && entry !== 'none' ? entry.color : null
}

const isLevel = (level: unknown): boolean => Number.isInteger(level) && Number(level) >= 1

/*
 * Keeps how close a persona and a character have become, and raises it as the user writes.
 * Messages gather in the bond until there are enough for a change, which turns them into
 * experience and attribute points, logs the result and tells the shell. Level, attribute stage and
 * tag are not stored but worked out from the points whenever they are needed. The rest of the
 * backend hears of a risen level through an event, once the new state is in place.
 */
import { randomUUID } from 'node:crypto'
import { createBackendEvent } from '../backend-event'
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { BOND_ATTRIBUTES, BOND_STAGES, innerLineFor, type BondAttributeKey } from '../people/bonds'
import { topicOf, topicsOf, type Topic } from '../people/topics'

interface NamedKey {
  key: string
  displayName: string
}

export interface BondChange {
  id: string
  occurredAt: string
  bondDelta: number
  attributes: { attributeKey: BondAttributeKey; displayName: string; delta: number }[]
  level: { from: number; to: number } | null
  tag: { from: NamedKey | null; to: NamedKey | null } | null
  changeVoice: string
  /** Of a thought in another language. */
  zh?: string
  zhTranslation?: string
}

export interface Bond {
  experience: number
  attributes: Partial<Record<BondAttributeKey, number>>
  /** What the user has written since the last change. */
  said: string[]
  /** Newest first. */
  changes: BondChange[]
}

const bondRisen =
  createBackendEvent<[persona: CharacterRecord, npc: CharacterRecord, level: { from: number; to: number }]>()
export const onBondRisen = bondRisen.on

export const TOP_LEVEL = 60
export const ATTRIBUTE_STEPS = [0, 6, 40, 160]
const CHANGE_LIMIT = 500
const MESSAGES_PER_CHANGE = 3

const SIDES: Partial<Record<Topic, BondAttributeKey>> = {
  love: 'romance',
  tired: 'kinship',
  sad: 'kinship',
  sick: 'kinship',
  night: 'kinship',
  morning: 'kinship',
  question: 'rivalry',
  work: 'rivalry',
}
const HARSH = /讨厌你|滚开|闭嘴|别烦我|hate you|shut up/i

/** Level 2 is near; each further one takes a little longer. */
export const experienceOf = (level: number): number => (5 * level * (level - 1)) / 2

/**
 * Climbs while the next threshold is reached: 14 experience is level 2 and 15 is level 3, since
 * `experienceOf` gives 5 for level 2 and 15 for level 3. Experience may go on growing past
 * `TOP_LEVEL`, the level does not.
 */
export function levelOf({ experience }: Bond): number {
  let level = 1
  while (level < TOP_LEVEL && experienceOf(level + 1) <= experience) level++
  return level
}

export const stageOf = (level: number) => BOND_STAGES.findLast(({ min }) => min <= level)!

/**
 * Gives the index of the last step reached: 5 points are stage 0, 6 are stage 1, 40 stage 2 and
 * 160 stage 3.
 */
export function attributeStageOf(experience: number): number {
  return ATTRIBUTE_STEPS.findLastIndex((step) => step <= experience)
}

/** The strongest side names the bond, once it is past its first stage. */
export function statusTagOf({ attributes }: Bond): (NamedKey & { description: string }) | null {
  // `toSorted` leaves the shared table in its own order, and on a tie the attribute that stands
  // earlier in that table wins.
  const [strongest] = BOND_ATTRIBUTES.toSorted(
    (one, other) => (attributes[other.key] ?? 0) - (attributes[one.key] ?? 0),
  )
  const stage = attributeStageOf(attributes[strongest!.key] ?? 0)
  if (!stage) return null
  const { key, stages, description } = strongest!
  return { key: `${key}_${stage}`, displayName: stages[stage]!, description }
}

export function bondBetween(backend: Backend, persona: CharacterRecord, npc: CharacterRecord): Bond {
  const bonds = bondsIn(backend)
  // Asking for a bond also creates and stores it, so callers can change the returned object in
  // place; they report the change themselves.
  return (bonds[`${persona.id}:${npc.id}`] ??= { experience: 0, attributes: {}, said: [], changes: [] })
}

export const bondsIn = (backend: Backend) => backend.state.slice<Record<string, Bond>>('bonds', () => ({}))

/** Every few messages bring two people a little closer. */
export function listen(backend: Backend, persona: CharacterRecord, npc: CharacterRecord, said: string): void {
  const bond = bondBetween(backend, persona, npc)
  // Nothing is celebrated around a cry for help.
  if (topicOf(said) === 'crisis') bond.said = []
  else bond.said.push(said)
  backend.state.changed()
  if (bond.said.length >= MESSAGES_PER_CHANGE) grow(backend, persona, npc)
}

export function grow(backend: Backend, persona: CharacterRecord, npc: CharacterRecord): void {
  const bond = bondBetween(backend, persona, npc)
  // Taken before any points are added, as the change below is told by comparing before and after.
  const [levelBefore, tagBefore] = [levelOf(bond), statusTagOf(bond)]
  const gains = new Map<BondAttributeKey, number>()
  for (const said of bond.said) {
    // A harsh message counts as hostility whatever its topics. Otherwise the first topic with a
    // side decides, and friendship takes what is left.
    const side = HARSH.test(said)
      ? 'hostility'
      : (topicsOf(said)
          .map((topic) => SIDES[topic])
          .find(Boolean) ?? 'friendship')
    gains.set(side, (gains.get(side) ?? 0) + 1)
  }
  // Variety pays: two messages of love and a harsh one give romance 2 and hostility 1, so the bond
  // gains 3 + 2 = 5, enough to lift a new one to level 2.
  const bondDelta = MESSAGES_PER_CHANGE + gains.size
  for (const [side, delta] of gains) bond.attributes[side] = (bond.attributes[side] ?? 0) + delta
  bond.experience += bondDelta
  bond.said = []

  // Tags are compared by key further down, since `statusTagOf` builds a new object on each call.
  const [level, tag] = [levelOf(bond), statusTagOf(bond)]
  const thought = innerLineFor(npc.manner, bond.changes.length)
  const change: BondChange = {
    id: randomUUID(),
    occurredAt: new Date().toISOString(),
    bondDelta,
    attributes: BOND_ATTRIBUTES.flatMap(({ key, name }) => {
      const delta = gains.get(key)
      return delta ? [{ attributeKey: key, displayName: name, delta }] : []
    }),
    level: level > levelBefore ? { from: levelBefore, to: level } : null,
    tag: tag?.key === tagBefore?.key ? null : { from: tagBefore, to: tag },
    changeVoice: thought.text,
    zh: thought.zh,
  }
  bond.changes = [change, ...bond.changes].slice(0, CHANGE_LIMIT)
  backend.state.changed()
  // The shell gets a toast for every change, but the level command just when the level rose.
  // Listeners to `bondRisen` come last and already find the new experience and log.
  announce(backend, persona, npc, change, level)
  if (change.level) bondRisen.emit(backend, persona, npc, change.level)
}

function announce(
  backend: Backend,
  persona: CharacterRecord,
  npc: CharacterRecord,
  change: BondChange,
  level: number,
): void {
  const command = (commandType: string, payload: Record<string, unknown>) =>
    backend.hub.command(persona.ownerUserId, { appId: 'shell', commandType, payload })
  if (change.level) {
    command('ui.bond_level', {
      playerCharacterId: persona.id,
      npcCharacterId: npc.id,
      level,
      color: stageOf(level).fill,
    })
  }
  command('ui.bond_toast', {
    npcCharacterId: npc.id,
    displayName: npc.displayName,
    avatarUrl: npc.avatarUrl || null,
    copy: change.level ? '你们又近了一点' : '',
    levelFrom: change.level?.from ?? null,
    levelTo: level,
    bondXpDelta: change.bondDelta,
    attributes: change.attributes,
    tag: change.tag,
    changeVoice: change.changeVoice,
  })
}

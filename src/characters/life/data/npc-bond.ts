/*
 * Turns the loosely typed answer about one bond into an NpcBond whose fields can be used without
 * further checks. The status is handed in by the caller, which has matched it against the known
 * ones, and the rest is read from the answer field by field. Missing numbers and names get a
 * fallback, while a stage or tag without a key becomes null. The level and the attributes share
 * one way of reading a stage.
 */
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { bondColor, normalizeBondLevelPlate, numberOf, type BondLevelPlate } from './bond-plate'

type Json = Record<string, unknown>

/**
 * The list is there at run time because callWithStatus looks the server's word up in it. The type
 * is derived from it, so a further status is added here alone.
 */
export const BOND_STATUSES = ['ready', 'disabled', 'unconfigured', 'no_mask', 'player_not_persona'] as const
export type BondStatus = (typeof BOND_STATUSES)[number]

/** What stands between the user's persona and one character. */
export interface NpcBond {
  status: BondStatus
  preview: boolean
  identityKey: string | null
  bond: BondLevel | null
  statusTag: BondStatusTag | null
  description: string
  attributes: BondAttribute[]
  plate: BondLevelPlate | null
}

export interface BondLevel {
  experience: number
  level: number
  currentLevelMinExperience: number
  /** Null at the top level. */
  nextLevelMinExperience: number | null
  stage: BondStage | null
}

export interface BondStage {
  stageKey: string
  displayName: string
  color: string | null
}

export interface BondStatusTag {
  key: string
  displayName: string
  description: string
}

/** One side of a bond (romance, friendship, rivalry ...) that grows through stages of its own. */
export interface BondAttribute {
  attributeKey: string
  displayName: string
  description: string
  experience: number
  maxExperience: number
  currentStageMinExperience: number
  nextStageMinExperience: number | null
  stage: BondStage | null
  stages: { stageKey: string; displayName: string; minExperience: number }[]
  iconKey: string
}

/**
 * Stands in for a maximum that is missing, zero or negative. bondStageClips falls back to the same
 * number by itself, so the two have to change together.
 */
const MAX_ATTRIBUTE_EXPERIENCE = 999

export function readNpcBond(answer: Json, status: BondStatus): NpcBond {
  return {
    status,
    preview: answer.preview === true,
    identityKey: trimmedText(answer.identityKey) || null,
    bond: isDictionary(answer.bond) ? readBondLevel(answer.bond) : null,
    statusTag: readStatusTag(answer.statusTag),
    description: trimmedText(answer.description),
    attributes: listOf(answer.attributes).map(normalizeBondAttribute),
    plate: normalizeBondLevelPlate(answer.plate),
  }
}

/**
 * A level of 0 falls back to 1 just like a missing one, hence the || there; for the experience 0
 * is a real value. An unreadable start of the next level stays null and so counts as the top
 * level.
 */
function readBondLevel(raw: Json): BondLevel {
  return {
    experience: numberOf(raw.experience) ?? 0,
    level: numberOf(raw.level) || 1,
    currentLevelMinExperience: numberOf(raw.currentLevelMinExperience) ?? 0,
    nextLevelMinExperience: numberOf(raw.nextLevelMinExperience),
    stage: readStage(raw.stage),
  }
}

function readStage(value: unknown): BondStage | null {
  const raw = isDictionary(value) ? value : {}
  const stageKey = trimmedText(raw.stageKey)
  if (!stageKey) return null
  return { stageKey, displayName: trimmedText(raw.displayName) || stageKey, color: bondColor(raw.color) }
}

function readStatusTag(value: unknown): BondStatusTag | null {
  const named = readNamedKey(value)
  // Null passes through as it is. The second look at the value is for the type checker, since a
  // key can only have come from a dictionary.
  return named && { ...named, description: isDictionary(value) ? trimmedText(value.description) : '' }
}

/** A key with the name to show for it, null without a key. */
export function readNamedKey(value: unknown): { key: string; displayName: string } | null {
  const raw = isDictionary(value) ? value : {}
  const key = trimmedText(raw.key)
  return key ? { key, displayName: trimmedText(raw.displayName) || key } : null
}

/**
 * Gives an attribute for whatever comes in, so the list keeps its length and order. A value that
 * is no dictionary ends up with an empty key, no stages and the fallback numbers.
 */
export function normalizeBondAttribute(value: unknown): BondAttribute {
  const raw = isDictionary(value) ? value : {}
  const attributeKey = trimmedText(raw.attributeKey)
  const maxExperience = numberOf(raw.maxExperience) ?? 0
  return {
    attributeKey,
    displayName: trimmedText(raw.displayName) || attributeKey,
    description: trimmedText(raw.description),
    experience: numberOf(raw.experience) ?? 0,
    maxExperience: maxExperience > 0 ? maxExperience : MAX_ATTRIBUTE_EXPERIENCE,
    currentStageMinExperience: numberOf(raw.currentStageMinExperience) ?? 0,
    nextStageMinExperience: numberOf(raw.nextStageMinExperience),
    stage: readStage(raw.stage),
    stages: readAttributeStages(raw.stages),
    iconKey: trimmedText(raw.iconKey) || 'sparkle',
  }
}

function readAttributeStages(value: unknown): BondAttribute['stages'] {
  const stages = listOf(value).flatMap((entry) => {
    const stage = readStage(entry)
    const given = isDictionary(entry) ? entry.minExperience : undefined
    // The first stage starts at nothing.
    const minExperience = given === null || given === '' ? 0 : numberOf(given)
    // Compared with null because 0 is a valid start. An entry without a key is dropped as well.
    if (!stage || minExperience === null) return []
    return [{ stageKey: stage.stageKey, displayName: stage.displayName, minExperience }]
  })
  // flatMap has made a new array, so sorting in place leaves the server's answer as it was.
  return stages.sort((one, other) => one.minExperience - other.minExperience)
}

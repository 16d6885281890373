import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import { DEFAULT_DETAILED_SETTING_CATALOG } from './default-detailed-settings'

const MODES = ['always', 'optional', 'custom'] as const
const TITLE_MAX_LENGTH = 20

/** One kind of block in a character's long description. */
export interface DetailedSettingDefinition {
  key: string
  /** May hold "{pronoun}". */
  title: string
  placeholder: string
  /** Always there, there once if the user adds it, or the kind whose blocks the user titles. */
  mode: (typeof MODES)[number]
  order: number
  removable: boolean
  titleEditable: boolean
  titleMaxLength: number
  required: boolean
  maxLength?: number
  /** How many blocks with titles of their own there may be. */
  maxCount?: number
  /** Other titles under which older texts hold it. */
  aliases?: string[]
}

export type DetailedSettingCatalog = readonly DetailedSettingDefinition[]

export const fillPronoun = (text: string, pronoun: string): string =>
  text.replaceAll('{pronoun}', () => pronoun.trim() || 'Ta')

export const detailedDefinitionTitle = (definition?: DetailedSettingDefinition | null): string =>
  fillPronoun(definition?.title ?? '', 'Ta')

/** A whole number that isn't negative, cut down to one where needed. */
export function wholeFromZero(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? Math.trunc(value) : undefined
}
const wholeFromOne = (value: unknown) => wholeFromZero(value) || undefined
const booleanOr = (value: unknown, otherwise: boolean) => (typeof value === 'boolean' ? value : otherwise)

export function normalizeDetailedSettingCatalog(list: unknown, fallback = true): DetailedSettingCatalog {
  const catalog = readCatalog(listOf(list))
  if (catalog.length || !fallback) return catalog
  return readCatalog(DEFAULT_DETAILED_SETTING_CATALOG)
}

/** The template's catalog where it names a valid one, else the built-in one. */
export const resolveDetailedSettingCatalog = (list: unknown): DetailedSettingCatalog =>
  normalizeDetailedSettingCatalog(list)

function readCatalog(list: readonly unknown[]): DetailedSettingDefinition[] {
  const accepted = new Map<string, DetailedSettingDefinition>()
  for (const raw of list) {
    const definition = readDefinition(raw, accepted.size)
    if (definition && !accepted.has(definition.key)) accepted.set(definition.key, definition)
  }
  return [...accepted.values()].sort((a, b) => a.order - b.order)
}

function readDefinition(raw: unknown, before: number): DetailedSettingDefinition | null {
  if (!isDictionary(raw)) return null
  const key = trimmedText(raw.key)
  const title = trimmedText(raw.title)
  const mode = MODES.find((each) => each === raw.mode)
  if (!key || !title || !mode) return null
  const maxLength = wholeFromOne(raw.maxLength)
  const maxCount = mode === 'custom' ? wholeFromOne(raw.maxCount) : undefined
  const names = listOf(raw.aliases).map(trimmedText)
  const aliases = [...new Set(names)].filter((alias) => alias && alias !== title)
  return {
    key,
    title,
    mode,
    placeholder: trimmedText(raw.placeholder),
    order: wholeFromZero(raw.order) ?? 10 * before + 10,
    removable: booleanOr(raw.removable, mode !== 'always'),
    titleEditable: booleanOr(raw.titleEditable, mode === 'custom'),
    titleMaxLength: wholeFromOne(raw.titleMaxLength) ?? TITLE_MAX_LENGTH,
    required: raw.required === true,
    ...(maxLength && { maxLength }),
    ...(maxCount && { maxCount }),
    ...(aliases.length && { aliases }),
  }
}

/** The definition that a title names, whichever pronoun it was written with. */
export function matchDefinitionByTitle(
  title: string,
  catalog: DetailedSettingCatalog,
): DetailedSettingDefinition | undefined {
  const wanted = title.trim()
  if (!wanted) return undefined
  return catalog.find(
    (definition) =>
      definition.mode !== 'custom' &&
      [definition.title, ...(definition.aliases ?? [])].some((name) =>
        ['Ta', '她', '他'].some((pronoun) => fillPronoun(name, pronoun).trim() === wanted),
      ),
  )
}

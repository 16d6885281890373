/*
 * Reads the settings of the two home widgets out of the shell's extras, and builds the patch that
 * changes one of them. Reading tolerates anything and falls back to defaults. A builder copies the
 * widget's stored entry, applies just the parts that the change names, and leaves it to patchOf to
 * add the picture and put the entry back among the other widgets. Nothing is sent from here; the
 * patch goes back to the caller.
 */
import { defaultAnniversaryWidgets, normalizeAnniversaryCard, type AnniversaryCard } from './anniversary-card'
import { homeWidgetPrefs, isFields } from './home-widget-switches'
import {
  changedAppearance,
  readWidgetBackground,
  type WidgetBackgroundChange,
  type WidgetBackgroundView,
} from './widget-background'

type Fields = Record<string, unknown>

export interface CharacterCardWidgetSettings extends WidgetBackgroundView {
  /** Null shows the persona itself. */
  selectedCharacterId: string | null
}

/** A start date that the user chose for one friendship, and how often it was changed. */
export interface StartDateOverride {
  date: string
  used: number
  friendshipId: string
  updatedAt: string
}

/** How often the start of one friendship can be set by hand. */
export const MOST_START_DATE_CHANGES = 3

/**
 * The settings with every gap filled; the stored entry may lack any of these keys.
 */
export interface AnniversaryWidgetConfig extends WidgetBackgroundView {
  peerCharacterId: string | null
  /** The user wants nobody there, so nobody is chosen for them. */
  peerSelectionDisabled: boolean
  cards: AnniversaryCard[]
  startDateOverrides: Record<string, StartDateOverride>
}

/** What a change of the shell's extras sends: always all widgets, since the server replaces the whole key. */
export interface WidgetExtrasPatch {
  widgets: Fields
}

type WidgetEntry = 'characterCard' | 'anniversary'

/**
 * Gives an empty object for anything unusable, so callers can take fields from it freely.
 * Otherwise it is the stored object itself, which is why the builders copy it before they write.
 */
function entryOf(extras: unknown, entry: WidgetEntry): Fields {
  const stored = homeWidgetPrefs(extras)?.[entry]
  return isFields(stored) ? stored : {}
}

/**
 * An empty id counts as no choice.
 */
const textOrNull = (value: unknown) => (typeof value === 'string' && value ? value : null)

export function readCharacterCardWidgetSettings(extras: unknown): CharacterCardWidgetSettings {
  const { selectedCharacterId, appearance } = entryOf(extras, 'characterCard')
  return { selectedCharacterId: textOrNull(selectedCharacterId), ...readWidgetBackground(appearance) }
}

export function readAnniversaryWidgetSettings(extras: unknown): AnniversaryWidgetConfig {
  const stored = entryOf(extras, 'anniversary')
  // The default cards stand in only where no list is stored. An empty list stays empty, so a user
  // who removed all cards doesn't get them back.
  const cards = Array.isArray(stored.cards)
    ? stored.cards.flatMap((card) => normalizeAnniversaryCard(card) ?? [])
    : defaultAnniversaryWidgets()
  return {
    peerCharacterId: textOrNull(stored.peerCharacterId),
    peerSelectionDisabled: stored.peerSelectionDisabled === true,
    cards,
    startDateOverrides: readOverrides(stored.startDateOverrides),
    ...readWidgetBackground(stored.appearance),
  }
}

function readOverrides(stored: unknown): Record<string, StartDateOverride> {
  const entries = Object.entries(isFields(stored) ? stored : {})
  return Object.fromEntries(
    entries.flatMap(([peer, value]) => {
      // Without a date and a friendship an override says nothing, so it is dropped while those of
      // the other peers stay.
      if (!isFields(value) || typeof value.date !== 'string' || typeof value.friendshipId !== 'string')
        return []
      // A count stored as '2' is read as 2; a missing or unreadable one is 0.
      const used = Number(value.used) || 0
      const { date, friendshipId } = value
      return [[peer, { date, used, friendshipId, updatedAt: textOrNull(value.updatedAt) ?? '' }]]
    }),
  )
}

export interface CharacterCardChange extends WidgetBackgroundChange {
  selectedCharacterId?: string | null
}

/**
 * A key that is left out keeps what is stored, while null takes it away. Callers therefore
 * shouldn't pass keys they don't mean to change, not even as undefined.
 */
export interface AnniversaryChange extends WidgetBackgroundChange {
  peerCharacterId?: string | null
  peerSelectionDisabled?: boolean
  cards?: AnniversaryCard[]
  startDateOverride?: StartDateOverride & { peerCharacterId: string }
}

export function buildCharacterCardExtrasPatch(
  extras: unknown,
  change: CharacterCardChange,
): WidgetExtrasPatch {
  // A shallow copy is enough, since only whole keys are set or deleted on it.
  const entry = { ...entryOf(extras, 'characterCard') }
  if ('selectedCharacterId' in change) setOrRemove(entry, 'selectedCharacterId', change.selectedCharacterId)
  return patchOf(extras, 'characterCard', entry, change)
}

export function buildAnniversaryExtrasPatch(extras: unknown, change: AnniversaryChange): WidgetExtrasPatch {
  const entry = { ...entryOf(extras, 'anniversary') }
  if ('peerCharacterId' in change) setOrRemove(entry, 'peerCharacterId', change.peerCharacterId)
  if ('peerSelectionDisabled' in change) {
    // Only true is ever stored; false is the same as a missing key, which is also how it is read.
    setOrRemove(entry, 'peerSelectionDisabled', change.peerSelectionDisabled === true)
  }
  if ('cards' in change) {
    // Each card is copied, so later edits to the caller's cards don't reach the patch. The list is
    // assigned directly, and an empty one is kept as the user's choice.
    entry.cards = Array.isArray(change.cards) ? change.cards.map((card) => ({ ...card })) : []
    delete entry.metricKeyword
  }
  if (change.startDateOverride) {
    const { peerCharacterId, date, used, friendshipId, updatedAt } = change.startDateOverride
    // The overrides of other peers are carried over, and an earlier one for the same peer is
    // replaced. The peer becomes the key and isn't repeated in the value; the count is stored as
    // the caller gives it.
    const others = isFields(entry.startDateOverrides) ? entry.startDateOverrides : {}
    entry.startDateOverrides = { ...others, [peerCharacterId]: { date, used, friendshipId, updatedAt } }
  }
  return patchOf(extras, 'anniversary', entry, change)
}

function patchOf(
  extras: unknown,
  name: WidgetEntry,
  entry: Fields,
  change: WidgetBackgroundChange,
): WidgetExtrasPatch {
  // Runs for every change, also one without a picture, which then gets its stored appearance back.
  // It writes into the entry, so that has to be the builder's copy.
  setOrRemove(entry, 'appearance', changedAppearance(entry.appearance, change))
  // The changed entry comes last, so it wins over the stored one of the same name.
  return { widgets: { ...homeWidgetPrefs(extras), [name]: entry } }
}

/**
 * Every falsy value removes the key: null, undefined, false and the empty string. Arrays and
 * objects are kept even when they are empty.
 */
function setOrRemove(entry: Fields, key: string, value: unknown): void {
  if (value) entry[key] = value
  else delete entry[key]
}

/**
 * Describes a home screen and checks outside data against that description. The validate functions
 * take raw extras one key at a time and either return a typed list or throw an error that names
 * the key. The check for a whole screen answers true or false instead, which suits a cache that
 * may simply be ignored.
 */
export interface ShellAppEntry {
  appId: string
  displayName?: string
  iconUrl?: string | null
  iconEmoji?: string | null
  iconClass?: string | null
  iconBg?: string | null
  shell?: { hidden?: boolean }
}

export const WIDGET_SIZES = ['1x1', '2x1', '2x2', '4x2'] as const

export interface ShellWidgetPlacement {
  widgetId: string
  size: (typeof WIDGET_SIZES)[number]
}

/**
 * The layout keys are unknown because they're kept as received; the validate functions below give
 * them their types.
 */
export interface ShellProfileExtras {
  dockAppIds?: unknown
  screenLayout?: unknown
  widgetLayout?: unknown
  widgets?: Record<string, Record<string, unknown>>
  dockShowLabels?: boolean
  [key: string]: unknown
}

export type ResolvedThemeSlots = Record<string, string>

export interface ShellProfile {
  characterId: string
  resolvedSlots: ResolvedThemeSlots
  extras?: ShellProfileExtras
  wallpaperUrl?: string | null
  wallpaperId?: string | null
  themePresetId?: string | null
  themePresetSource?: string | null
}

/** A persona's home screen. */
export interface ShellData {
  apps: ShellAppEntry[]
  dockAppIds: string[]
  screenLayout: string[][]
  widgetLayout: ShellWidgetPlacement[]
  profile: ShellProfile
}

/**
 * An empty array passes, so whoever needs content has to check the length as well.
 */
const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((item) => typeof item === 'string')

const isPages = (value: unknown): value is string[][] => Array.isArray(value) && value.every(isTexts)

/** A key that is there must be valid; one that is absent is an empty list. */
export function validateDockAppIds(extras: ShellProfileExtras): string[] {
  // Presence counts, not value: a dockAppIds of null or undefined is still a key that is there,
  // and it throws below.
  if (!('dockAppIds' in extras)) return []
  if (!isTexts(extras.dockAppIds)) throw new Error('shell_profile.extras.dockAppIds must be string[]')
  return extras.dockAppIds
}

export function validateScreenLayout(extras: ShellProfileExtras): string[][] {
  if (!('screenLayout' in extras)) return []
  if (!isPages(extras.screenLayout)) throw new Error('shell_profile.extras.screenLayout must be string[][]')
  return extras.screenLayout
}

export function validateWidgetLayout(extras: ShellProfileExtras): ShellWidgetPlacement[] {
  if (!('widgetLayout' in extras)) return []
  if (!Array.isArray(extras.widgetLayout)) throw new Error('shell_profile.extras.widgetLayout must be array')
  return extras.widgetLayout.map((item: unknown) => {
    // A null item is read as an empty object, so that it fails with the message below and not with
    // a TypeError.
    const { widgetId, size } = (item ?? {}) as Partial<ShellWidgetPlacement>
    if (typeof widgetId !== 'string') {
      throw new Error('shell_profile.extras.widgetLayout items must include widgetId')
    }
    if (!size || !WIDGET_SIZES.includes(size)) {
      throw new Error('shell_profile.extras.widgetLayout items must include valid size')
    }
    // Copies the two checked fields only; whatever else an item carries is dropped.
    return { widgetId, size }
  })
}

/**
 * Besides the shapes, this wants at least one app and at least one id in the dock or on a page.
 * With an empty dock, the pages [[], []] are refused and [[], ['a']] pass. The profile must name
 * the same persona as maskId.
 */
export function isValidShellData(value: unknown, maskId: string): value is ShellData {
  if (typeof value !== 'object' || value === null) return false
  const { apps, dockAppIds, screenLayout, widgetLayout, profile } = value as Partial<ShellData>
  return (
    Array.isArray(apps) &&
    apps.length > 0 &&
    isTexts(dockAppIds) &&
    isPages(screenLayout) &&
    (dockAppIds.length > 0 || screenLayout.some((page) => page.length > 0)) &&
    Array.isArray(widgetLayout) &&
    typeof profile === 'object' &&
    profile !== null &&
    profile.characterId === maskId &&
    typeof profile.resolvedSlots === 'object' &&
    profile.resolvedSlots !== null
  )
}

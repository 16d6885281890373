import type { Backend } from '../context'
import { OFFICIAL_PRESETS, type PresetRecord } from './official-presets'
import { OFFICIAL_WALLPAPERS } from './official-wallpapers'
import { THEME_SLOTS } from './slots'

export interface WallpaperRecord {
  id: string
  source: 'official' | 'user'
  displayName: string
  imageUrl: string
  createdAt: string
  objectKey?: string
}

/** A background in use. One that came with a package may show a wallpaper from somebody else's library. */
export interface BackgroundChoice {
  wallpaperId: string | null
  imageUrl: string | null
}

export type Values = Record<string, string>

/** How one persona's phone looks. */
export interface Look {
  appearances: Record<string, Values>
  backgrounds: Record<string, BackgroundChoice>
  /** By conversation; a choice without a wallpaper means "follow the default, whatever was set before". */
  conversations: Record<string, BackgroundChoice>
  packageId: string | null
}

export interface PackageRecord {
  id: string
  displayName: string
  source: 'created' | 'imported'
  shareCode: string | null
  snapshot: Pick<Look, 'appearances' | 'backgrounds'>
}

/** What one user has made or collected. */
interface Collection {
  presets: PresetRecord[]
  wallpapers: WallpaperRecord[]
  packages: PackageRecord[]
}

interface Themes {
  collections: Record<string, Collection>
  looks: Record<string, Look>
}

export const themesIn = (backend: Backend): Themes =>
  backend.state.slice<Themes>('themes', () => ({ collections: {}, looks: {} }))

export const collectionOf = (backend: Backend, userId: string): Collection =>
  (themesIn(backend).collections[userId] ??= { presets: [], wallpapers: [], packages: [] })

export const lookOf = (backend: Backend, characterId: string): Look =>
  (themesIn(backend).looks[characterId] ??= {
    appearances: {},
    backgrounds: {},
    conversations: {},
    packageId: null,
  })

export const presetsFor = (backend: Backend, userId: string): PresetRecord[] => [
  ...OFFICIAL_PRESETS,
  ...collectionOf(backend, userId).presets,
]

export const wallpapersFor = (backend: Backend, userId: string): WallpaperRecord[] => [
  ...OFFICIAL_WALLPAPERS,
  ...collectionOf(backend, userId).wallpapers,
]

export const NO_BACKGROUND: BackgroundChoice = { wallpaperId: null, imageUrl: null }

const DEFAULT_PRIMARY = THEME_SLOTS.find(({ slotKey }) => slotKey === 'system.color.primary')?.defaultValue

/**
 * A persona's slots: the preset's values, then the persona's own icons and type. Icons are tinted from the
 * primary colour, so that a preset which leaves it open has the default.
 */
export function resolvedSlotsOf(
  backend: Backend,
  userId: string,
  characterId: string,
  presetId: unknown,
): Values {
  const preset = presetsFor(backend, userId).find(({ id }) => id === presetId)
  const { appearances } = lookOf(backend, characterId)
  const icons = Object.entries(appearances['shell.icons'] ?? {})
  return {
    ...(preset && DEFAULT_PRIMARY && { 'system.color.primary': DEFAULT_PRIMARY }),
    ...preset?.values,
    ...appearances['shell.typography'],
    ...Object.fromEntries(icons.map(([key, value]) => [key, value.replace(/^image:/, '')])),
  }
}

/*
 * Turns each entry of the wallpaper art into an official record whose id and image path come from
 * its key.
 */
import { WALLPAPER_ART } from '../art/wallpapers'
import type { WallpaperRecord } from './theme-state'

export const OFFICIAL_WALLPAPERS: WallpaperRecord[] = Object.entries(WALLPAPER_ART).map(
  ([key, { displayName }]) => ({
    id: `official-${key}`,
    source: 'official',
    displayName,
    imageUrl: `/media/wallpapers/${key}.svg`,
    createdAt: '2026-01-01T00:00:00.000Z',
  }),
)

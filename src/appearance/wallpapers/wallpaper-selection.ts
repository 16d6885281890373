import type { BackgroundPreference, BackgroundSurface, Wallpaper } from '../data/theme-records'

/** A surface of the phone, or one chat of the chat app. */
export type WallpaperTarget =
  | { surface: BackgroundSurface; conversationLocalId?: undefined }
  | { conversationLocalId: string; surface?: undefined }

/** What is in use there. */
export interface WallpaperSelection {
  wallpaperId: string | null
  imageUrl: string | null
  /** A chat without a choice of its own. */
  inherited: boolean
  source: 'scoped' | 'default' | 'empty' | 'legacy'
}

export const NO_WALLPAPER: WallpaperSelection = {
  wallpaperId: null,
  imageUrl: null,
  inherited: false,
  source: 'empty',
}

export function surfaceSelection({ wallpaperId, imageUrl }: BackgroundPreference): WallpaperSelection {
  return { wallpaperId, imageUrl, inherited: false, source: imageUrl ? 'default' : 'empty' }
}

/** The wallpaper that wears the mark: null for the cell without one, undefined when it is none of these. */
export function currentWallpaperId(
  { wallpaperId, imageUrl, inherited, source }: WallpaperSelection,
  isChat: boolean,
  wallpapers: readonly Wallpaper[],
): string | null | undefined {
  if (inherited || (isChat && source !== 'scoped') || !(wallpaperId || imageUrl)) return null
  return wallpaperId ?? wallpapers.find((each) => each.imageUrl === imageUrl)?.id
}

/** Newest first; one without a readable time comes last. */
export function ownWallpapers(wallpapers: readonly Wallpaper[]): Wallpaper[] {
  const timeOf = ({ createdAt }: Wallpaper) => Date.parse(createdAt) || 0
  return wallpapers.filter(({ source }) => source === 'user').sort((a, b) => timeOf(b) - timeOf(a))
}

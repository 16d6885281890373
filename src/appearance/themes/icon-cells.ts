/*
 * Builds the icons that a theme can restyle, as cells that pair a slot key with a label and a
 * look. `themeIconCells` makes the editable list, with an app once per place and the home button
 * first in the dock. `themePreviewCells` starts from that list, drops unknown apps and repeats
 * desktop cells in the order of the screens.
 */
import type { ShellAppEntry } from '@/core/shell-profile/shell-data'
import { APP_ICON_PRESETS } from '@/ui/icons/app-icon-presets'
import { fallbackAppLabel } from './fallback-app-labels'

export const HOME_ICON_SLOT = 'system.icon.dock.home'
export type IconPlace = 'desktop' | 'dock'
export const iconSlot = (place: IconPlace, appId: string): string => `system.icon.${place}.app.${appId}`
/**
 * The place may be missing: 'system.icon.app.x' counts, 'system.icon.shape' doesn't.
 */
export const isIconSlot = (key: string): boolean =>
  key === HOME_ICON_SLOT || /^system\.icon\.(desktop\.|dock\.)?app\./.test(key)

/** One icon that can have a picture of its own. */
export interface ThemeIconCell {
  slotKey: string
  label: string
  packGlyph?: 'home'
  app: ShellAppEntry
}

interface Home {
  apps: readonly ShellAppEntry[]
  screenLayout: readonly (readonly string[])[]
  dockAppIds: readonly string[]
}

/**
 * Trims before it compares, so 'a' and ' a ' are one id, and blank ones fall out.
 */
const distinct = (ids: readonly string[]): string[] => [
  ...new Set(ids.map((id) => id.trim()).filter(Boolean)),
]

/**
 * A picture replaces the preset as a whole; without either, the entry has just its id.
 */
const look = (appId: string, iconUrl: string): ShellAppEntry => ({
  appId,
  ...(iconUrl ? { iconUrl } : APP_ICON_PRESETS[appId]),
})

/** The home screen's icons and the dock's, each once. `pictureOf` says which has a picture. */
export function themeIconCells(
  { apps, screenLayout, dockAppIds }: Home,
  pictureOf: (slotKey: string) => string,
) {
  const cell = (place: IconPlace) => (appId: string) => {
    const slotKey = iconSlot(place, appId)
    const label = apps.find((app) => app.appId === appId)?.displayName || fallbackAppLabel(appId)
    return { slotKey, label, app: look(appId, pictureOf(slotKey)) }
  }
  const homePicture = pictureOf(HOME_ICON_SLOT)
  const home: ThemeIconCell = {
    slotKey: HOME_ICON_SLOT,
    label: '首屏',
    packGlyph: 'home',
    app: {
      appId: 'home',
      ...(homePicture
        ? { iconUrl: homePicture }
        : { iconClass: 'ph-bold ph-house-line', iconBg: 'var(--cw-app-icon-settings-bg)' }),
    },
  }
  const desktop: ThemeIconCell[] = distinct(screenLayout.flat()).map(cell('desktop'))
  const dock: ThemeIconCell[] = [home, ...distinct(dockAppIds).map(cell('dock'))]
  return { desktop, dock }
}

/** The same as the phone shows them: an app that stands on two pages twice, one that nobody knows not at all. */
export function themePreviewCells(home: Home, pictureOf: (slotKey: string) => string) {
  const { desktop, dock } = themeIconCells(home, pictureOf)
  // `hasOwn` keeps an id such as 'toString' from passing as a preset.
  const isKnown = ({ slotKey, app: { appId } }: ThemeIconCell) =>
    slotKey === HOME_ICON_SLOT ||
    Object.hasOwn(APP_ICON_PRESETS, appId) ||
    home.apps.some((app) => app.appId === appId)
  // Keyed by the trimmed id, which is why the lookup below trims, too.
  const known = new Map(desktop.filter(isKnown).map((cell) => [cell.app.appId, cell]))
  return {
    desktop: home.screenLayout.flat().flatMap((appId) => known.get(appId.trim()) ?? []),
    dock: dock.filter(isKnown),
  }
}

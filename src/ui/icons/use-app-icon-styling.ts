/*
 * Combines an app entry with its look and its badge into a new object, leaving the entry itself
 * unchanged. The look comes from the theme's slots or else from the preset table, the badge from
 * the engagement data. Desktop and dock differ only in the slot that is asked first.
 */
import { computed } from 'vue'
import { appBadgeValue } from '@/appearance/data/app-icon-styling'
import { useEngagement } from '@/core/root/engagement'
import { useTheme } from '@/core/root/shell-profile'
import type { ShellAppEntry } from '@/core/shell-profile/shell-data'
import { APP_ICON_PRESETS } from './app-icon-presets'

/** An app as the home screen shows it: with the theme's picture or its own glyph, and what waits in it. */
export interface StyledAppEntry extends ShellAppEntry {
  badge?: number
  badgeMode?: 'count' | 'dot'
}

type Place = 'desktop' | 'dock'

/**
 * The badge of these apps tells only that something waits, not how much.
 */
const DOT_APPS = ['settings', 'corvaneletter']

export function useAppIconStyling() {
  const { getSlot } = useTheme()
  const { getBadgeValue } = useEngagement()

  const iconShape = computed(() => (getSlot('system.icon.shape') === 'circle' ? 'circle' : 'squircle'))

  function lookOf({ appId }: ShellAppEntry, place: Place): Partial<ShellAppEntry> {
    const iconUrl = getSlot(`system.icon.${place}.app.${appId}`) || getSlot(`system.icon.app.${appId}`)
    // The nulls clear the entry's own glyph and emoji, which would otherwise survive the merge in
    // `enhance`.
    if (iconUrl) return { iconUrl, iconEmoji: null, iconClass: null, iconBg: null }
    // The own-property check keeps an id such as 'constructor' from finding an inherited member.
    const preset = Object.hasOwn(APP_ICON_PRESETS, appId) ? APP_ICON_PRESETS[appId] : undefined
    // Without a preset nothing is overridden, so the app keeps the look it came with.
    return preset ? { iconEmoji: null, ...preset } : {}
  }

  function enhance(entry: ShellAppEntry, place: Place): StyledAppEntry {
    const badge = appBadgeValue(entry.appId, getBadgeValue)
    const badgeMode = badge && DOT_APPS.includes(entry.appId) ? 'dot' : undefined
    // Later parts win: the look replaces the entry's fields, and the badge is set even when
    // undefined.
    return { ...entry, ...lookOf(entry, place), badge, badgeMode }
  }

  const enhanceDesktopAppStyling = (entry: ShellAppEntry) => enhance(entry, 'desktop')
  return {
    iconShape,
    enhanceAppStyling: enhanceDesktopAppStyling,
    enhanceDesktopAppStyling,
    enhanceDockAppStyling: (entry: ShellAppEntry) => enhance(entry, 'dock'),
  }
}

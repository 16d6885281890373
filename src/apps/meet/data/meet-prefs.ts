/*
 * Reads and changes the meeting's switches within the user's interface preferences. Unless set,
 * the wallpaper switch counts as on and the other two as off.
 */
import type { UiPrefs } from '@/platform/me-user'
import { isDictionary } from '@/platform/read-values'

export type MeetPrefKey = 'autoSwitchWallpaperEnabled' | 'autoPlotEventsEnabled' | 'autoVoicePlayEnabled'

const prefOf = (uiPrefs: UiPrefs | undefined, key: MeetPrefKey): unknown =>
  isDictionary(uiPrefs?.jianmian) ? uiPrefs.jianmian[key] : undefined

export const isAutoSwitchWallpaperEnabled = (uiPrefs?: UiPrefs): boolean =>
  prefOf(uiPrefs, 'autoSwitchWallpaperEnabled') !== false
export const isAutoPlotEventsEnabled = (uiPrefs?: UiPrefs): boolean =>
  prefOf(uiPrefs, 'autoPlotEventsEnabled') === true
export const isAutoVoicePlayEnabled = (uiPrefs?: UiPrefs): boolean =>
  prefOf(uiPrefs, 'autoVoicePlayEnabled') === true

/**
 * Returns new objects and leaves the given ones as they are. Other meeting settings are kept,
 * except `narrationBackgroundUrl`, which is dropped at each write.
 */
export function withMeetPref(uiPrefs: UiPrefs, key: MeetPrefKey, value: boolean): UiPrefs {
  const { narrationBackgroundUrl: _old, ...kept } = isDictionary(uiPrefs.jianmian) ? uiPrefs.jianmian : {}
  return { ...uiPrefs, jianmian: { ...kept, [key]: value } }
}

/**
 * Reads the on/off switches of home widgets from loosely typed preferences. The guard checks each
 * level, `homeWidgetPrefs` finds the part under `widgets`, and the exported checks look up their
 * own entry there.
 */
type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What preferences or a shell's extras hold under `widgets`. */
export function homeWidgetPrefs(prefs: unknown): Fields | null {
  return isFields(prefs) && isFields(prefs.widgets) ? prefs.widgets : null
}

/** A switch nobody touched is on. */
const isOn = (uiPrefs: unknown, widget: string): boolean => {
  // Missing preferences, or an entry that isn't an object, leave the widget on. Only an exact
  // false turns it off; `enabled: 0` doesn't.
  const entry = homeWidgetPrefs(uiPrefs)?.[widget]
  return !isFields(entry) || entry.enabled !== false
}

export const isAnniversaryWidgetEnabled = (uiPrefs: unknown): boolean => isOn(uiPrefs, 'anniversary')
export const isCharacterCardWidgetEnabled = (uiPrefs: unknown): boolean => isOn(uiPrefs, 'characterCard')
export const isBatteryBalanceChipEnabled = (uiPrefs: unknown): boolean => isOn(uiPrefs, 'batteryBalanceChip')

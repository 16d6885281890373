/*
 * Names a new theme one above the user's highest number: #2 and #7 give #8, no numbered theme
 * gives #1.
 */
import type { ThemePreset } from '../data/theme-records'

const NAME = /^我的主题#(\d+)$/

export function nextThemeName(presets: readonly Pick<ThemePreset, 'source' | 'displayName'>[]): string {
  const numbers = presets
    .filter(({ source }) => source === 'user')
    .map(({ displayName }) => Number(NAME.exec(displayName.trim())?.[1] ?? 0))
  return `我的主题#${Math.max(0, ...numbers) + 1}`
}

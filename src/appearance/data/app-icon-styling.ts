/*
 * Decides which number an app's badge carries and whether the dock shows labels.
 */
import { SETTINGS_BADGE_SCOPES } from '@/core/engagement/badge-scopes'

/** How many things wait in an app; nothing when none does. */
export function appBadgeValue(appId: string, getBadgeValue: (scope: string) => number): number | undefined {
  // Settings gathers several scopes and shows 1 if something waits in one of them, not their sum.
  if (appId === 'settings')
    return SETTINGS_BADGE_SCOPES.some((scope) => getBadgeValue(scope) > 0) ? 1 : undefined
  const value = getBadgeValue(`shell.app.${appId === 'rerazozivuriv' ? 'wechat' : appId}`)
  return value > 0 ? value : undefined
}

export function resolveDockShowLabels(extras: { dockShowLabels?: unknown } | null | undefined): boolean {
  // Only a real `true` counts, not a text such as "true".
  return extras?.dockShowLabels === true
}

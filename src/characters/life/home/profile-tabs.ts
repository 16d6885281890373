/** In the order in which they stand. */
export const PROFILE_TABS = {
  moment: '此刻',
  proactive: '主动',
  profile: '资料',
  memories: '记忆',
  bond: '羁绊',
} as const

export type ProfileTab = keyof typeof PROFILE_TABS

/** The tab with what a character will do next isn't offered for now. */
export const PROFILE_PROACTIVE_TAB_ENABLED: boolean = false

export const hasProfileTab = (tab: ProfileTab, hasBond: boolean): boolean =>
  (tab !== 'bond' || hasBond) && (tab !== 'proactive' || PROFILE_PROACTIVE_TAB_ENABLED)

/** A tab that the character doesn't have leads to the profile. */
export const resolveProfileTab = (tab: string, hasBond: boolean): ProfileTab =>
  tab in PROFILE_TABS && hasProfileTab(tab as ProfileTab, hasBond) ? (tab as ProfileTab) : 'profile'

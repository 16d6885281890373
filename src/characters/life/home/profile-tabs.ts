export const PROFILE_TABS = { profile: '资料', memories: '记忆', bond: '羁绊' } as const

export type ProfileTab = keyof typeof PROFILE_TABS

/** A tab that the character doesn't have leads to the profile. */
export const resolveProfileTab = (tab: string, hasBond: boolean): ProfileTab =>
  tab in PROFILE_TABS && (tab !== 'bond' || hasBond) ? (tab as ProfileTab) : 'profile'

import { refreshMe } from '@/core/root/session-lifecycle'
import type { MeUser } from '@/platform/me-record'
import { within } from '@/platform/within'

export const BRIEF_MS = 3000

/** For what goes on after a tap: a silent server doesn't hold it up, and the record as last known serves. */
export const refreshMeBriefly = (): Promise<MeUser | null> => within(refreshMe(), BRIEF_MS, null)

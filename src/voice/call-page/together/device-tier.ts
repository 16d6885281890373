import { recoveryPlugin } from '@/platform/recovery-plugin'
import { within } from '@/platform/within'

/** What a phone can take besides the call itself. */
export interface CallTier {
  name: 'full' | 'compat'
  immerseEnabled: boolean
  callSfxEnabled: boolean
}

const FULL: CallTier = { name: 'full', immerseEnabled: true, callSfxEnabled: true }
const COMPAT: CallTier = { name: 'compat', immerseEnabled: false, callSfxEnabled: false }
const ANSWER_MS = 400

let known = FULL
let resolving: Promise<CallTier> | null = null

/** Asked once in the app's life; a phone that doesn't answer can do everything. */
export function resolveCallTier(): Promise<CallTier> {
  resolving ??= ask().then((tier) => (known = tier))
  return resolving
}

export const knownCallTier = (): CallTier => known

async function ask(): Promise<CallTier> {
  const phone = recoveryPlugin()
  if (phone?.platform !== 'android') return FULL
  try {
    const answer = await within(phone.plugin.isLegacyWwwEnabled(), ANSWER_MS, null)
    return answer?.enabled === true ? COMPAT : FULL
  } catch {
    return FULL
  }
}

import { meUser } from '@/platform/me-record'
import { useCurrentIdentity } from './use-current-identity'

/** The name of the persona as whom the user acts; '' without one. */
export function useIdentityName(): () => Promise<string> {
  const { identity, loadCurrentIdentity } = useCurrentIdentity()
  return async () => {
    const me = meUser.value
    const known = me?.activeMaskDisplayName?.trim() ?? ''
    if (known || !me?.activeMaskCharacterId) return known
    await loadCurrentIdentity()
    return identity.value?.displayName ?? ''
  }
}

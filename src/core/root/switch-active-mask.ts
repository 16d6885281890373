/*
 * Switches the active persona: the user record changes at once, the server is asked, and then the
 * home screen and the persona's chats are loaded. A refusal restores the old record and is thrown
 * on. After each wait on the server or the home screen it may stop, because the user or the
 * persona can have changed meanwhile.
 */
import { patchMe } from '@/core/profile/patch-me'
import { getSessionUserId } from '@/core/session/access'
import { mergeMeUser, meUser, type MeUser } from '@/platform/me-record'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { chatService } from './chat-service'
import { isRenderableFor, loadShell } from './shell-profile'

/** The user goes on as another persona; the home screen follows before the server answers. */
export async function switchActiveMask(
  characterId: string,
  displayName: string | null = null,
  avatarUrl: string | null = null,
  options: { navigateHome?: boolean } = {},
): Promise<MeUser | null> {
  const userId = getSessionUserId()
  const takeBack = showMaskAtOnce(userId, {
    activeMaskCharacterId: characterId,
    activeMaskDisplayName: displayName || null,
    activeMaskAvatarUrl: avatarUrl || null,
  })
  const user = await patchMe({ activeMaskCharacterId: characterId }).catch((error: unknown) => {
    takeBack()
    throw error
  })
  // Another user is signed in by now; neither the home screen nor the chats may follow this
  // switch.
  if (getSessionUserId() !== userId) return null

  const { status } = await loadShell(characterId)
  // An empty answer is acceptable if this persona's home screen is already usable, for example
  // from the cache.
  if (status === 'superseded' || (status === 'empty' && !isRenderableFor(characterId))) return user
  const { actions } = chatService()
  const account = user?.activeMaskVirtualAccountId ?? null
  // Also called with null, so no former account stays active; there is then nothing to load.
  actions.activateVirtualAccount(account)
  if (account) await actions.loadMaskScopedDataAfterSwitch(account)
  if (options.navigateHome !== false) useShellNavigation().goHome()
  return user
}

type ActiveMask = Pick<MeUser, 'activeMaskCharacterId' | 'activeMaskDisplayName' | 'activeMaskAvatarUrl'>

/** Returns the way back for a refused switch, which touches nothing that has changed since. */
function showMaskAtOnce(userId: string, shown: ActiveMask): () => void {
  const before = meUser.value
  mergeMeUser(shown, userId)
  return () => {
    // If zoe was refused but the record already shows lee, that newer choice stays.
    if (!before || meUser.value?.activeMaskCharacterId !== shown.activeMaskCharacterId) return
    const { activeMaskCharacterId, activeMaskDisplayName, activeMaskAvatarUrl } = before
    mergeMeUser({ activeMaskCharacterId, activeMaskDisplayName, activeMaskAvatarUrl }, userId)
  }
}

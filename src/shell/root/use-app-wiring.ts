import { watch } from 'vue'
import { isPetEnabled } from '@/apps/companions/pet/data/pet-state'
import { fetchComplianceGates } from '@/core/compliance/compliance-gates'
import { askAssistant, askPet } from '@/core/root/companions'
import { syncRuntimeTimezone } from '@/core/root/runtime-time-zone'
import { useWs } from '@/core/root/session-lifecycle'
import { clearShell } from '@/core/root/shell-profile'
import { sessionUserId } from '@/core/session/access'
import { clearChagangActingTarget, useEffectiveMask } from '@/core/session/acting-identity'
import { detectPlatformRuntime } from '@/platform/bridge'
import { readHapticsEnabledFromUiPrefs, setHapticsEnabled } from '@/platform/haptics'
import { meUser } from '@/platform/me-record'
import { runWhenIdle } from '@/platform/when-idle'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { dismissAllDialogs } from '@/ui/dialog/use-dialog'
import { appPhase } from './app-phase'

/** Carries changes of the session, the persona and the preferences to whoever lives by them. */
export function useAppWiring(): void {
  const { virtualAccountId, characterId } = useEffectiveMask()

  watch(
    () => (appPhase.value === 'youth_locked' ? null : sessionUserId.value),
    (userId) => {
      // The device takes its time over the first question about time zones.
      if (userId) runWhenIdle(() => void syncRuntimeTimezone().catch(() => undefined))
    },
    { immediate: true },
  )
  watch(virtualAccountId, (account) => {
    if (useWs().state.value === 'connected') askAssistant((actions) => actions.setConversation(account))
  })
  watch(characterId, (id, before) => {
    // The first one is told once the phone stands.
    if (before && isPetEnabled(meUser.value?.uiPrefs)) askPet((actions) => actions.setMask(id))
  })
  watch(
    () => isPetEnabled(meUser.value?.uiPrefs),
    (on, before) => {
      if (on || before) askPet((actions) => actions.setEnabled(on))
      // At a start it waits until the phone stands.
      if (on && before === false) askPet((actions) => actions.setMask(characterId.value))
    },
    { immediate: true },
  )
  watch(() => readHapticsEnabledFromUiPrefs(meUser.value?.uiPrefs), setHapticsEnabled, { immediate: true })
  watch(
    () => appPhase.value === 'ready' && Boolean(sessionUserId.value) && detectPlatformRuntime().nativeShell,
    (inPhone) => {
      if (inPhone) void fetchComplianceGates({ refresh: true })
    },
    { immediate: true },
  )
}

/** The next user begins on an empty phone. What features remember they forget by themselves. */
export function resetPhoneAfterSignOut(): void {
  dismissAllDialogs()
  clearChagangActingTarget()
  clearShell()
  useShellNavigation().resetToHome()
  useWs().disconnect()
}

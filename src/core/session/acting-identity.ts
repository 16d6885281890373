/*
 * Holds the character that the user looks into and works out from it as whom they act. While a
 * target is set it comes before the active persona of the user's record; once it is cleared, the
 * persona counts again. The plain getters and the computed mask read the same two sources, so they
 * agree.
 */
import { computed, ref, type ComputedRef } from 'vue'
import { meUser } from '@/platform/me-record'

/** The character whose phone the user looks into. */
export interface ActingTarget {
  characterId: string
  virtualAccountId: string
  /**
   * Null lets the active persona's name show instead; the avatar works likewise.
   */
  displayName: string | null
  avatarUrl: string | null
}

export const chagangActingTarget = ref<ActingTarget | null>(null)

export function setChagangActingTarget(target: Partial<ActingTarget> | null | undefined): void {
  // Without both ids the call does nothing and a former target stays, so passing null does not
  // leave inspect mode.
  if (typeof target?.characterId !== 'string' || typeof target.virtualAccountId !== 'string') return
  const { characterId, virtualAccountId, displayName, avatarUrl } = target
  // Empty names and avatars become null on purpose: the mask falls back by ??, which would keep an
  // ''.
  chagangActingTarget.value = {
    characterId,
    virtualAccountId,
    displayName: displayName || null,
    avatarUrl: avatarUrl || null,
  }
}

export function clearChagangActingTarget(): void {
  chagangActingTarget.value = null
}

export function getActingCharacterId(): string | null {
  // Null means that there is neither a target nor an active persona.
  return chagangActingTarget.value?.characterId ?? meUser.value?.activeMaskCharacterId ?? null
}

export function getActingVirtualAccountId(): string | null {
  return chagangActingTarget.value?.virtualAccountId ?? meUser.value?.activeMaskVirtualAccountId ?? null
}

export function getChagangTargetCharacterId(): string | null {
  // Has no fallback, so null also tells that nobody is being inspected.
  return chagangActingTarget.value?.characterId ?? null
}

/** As whom the user acts right now. Each field falls back to the active persona on its own. */
export interface EffectiveMask {
  characterId: ComputedRef<string | null>
  virtualAccountId: ComputedRef<string | null>
  displayName: ComputedRef<string | null>
  avatarUrl: ComputedRef<string | null>
  acting: ComputedRef<boolean>
}

/**
 * Made once for the module, so all users of the mask share the same computed values.
 */
const effectiveMask: EffectiveMask = {
  characterId: computed(getActingCharacterId),
  virtualAccountId: computed(getActingVirtualAccountId),
  displayName: computed(
    () => chagangActingTarget.value?.displayName ?? meUser.value?.activeMaskDisplayName ?? null,
  ),
  avatarUrl: computed(
    () => chagangActingTarget.value?.avatarUrl ?? meUser.value?.activeMaskAvatarUrl ?? null,
  ),
  acting: computed(() => chagangActingTarget.value !== null),
}

export function useEffectiveMask(): EffectiveMask {
  return effectiveMask
}

import { shallowRef, watch, type ShallowRef } from 'vue'
import { getSessionUserId, sessionUserId } from './access'
import { getActingCharacterId, getActingVirtualAccountId } from './acting-identity'

/** Whose something is that outlives its page. With the user goes what belongs to their personas. */
export type StateOwner = 'user' | 'persona'

/** How a service forgets each owner. One that keeps nothing says so by an empty list. */
export type ForgetRules = Partial<Record<StateOwner, () => void>>

/** The next user, or the next persona, must not find what was remembered of the one before. */
export function forgetWith(owner: StateOwner, forget: () => void): void {
  watch(
    [sessionUserId, getActingCharacterId],
    ([userId, characterId], [formerUserId, formerCharacterId]) => {
      const hasPersonaLeft = formerCharacterId !== null && characterId !== formerCharacterId
      if (userId !== formerUserId || (owner === 'persona' && hasPersonaLeft)) forget()
    },
    { flush: 'sync' },
  )
}

/** A value that begins anew with each owner. */
export function stateOf<T>(owner: StateOwner, initial: () => T): ShallowRef<T> {
  const state = shallowRef(initial())
  forgetWith(owner, () => (state.value = initial()))
  return state
}

/** For answers that come late: whoever asked may be gone. */
export function isStillThem(owner: StateOwner): () => boolean {
  const who = () =>
    owner === 'user'
      ? getSessionUserId()
      : [getSessionUserId(), getActingCharacterId(), getActingVirtualAccountId()].join()
  const asked = who()
  return () => who() === asked
}

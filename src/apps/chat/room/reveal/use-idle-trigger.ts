import { computed, onScopeDispose, watch } from 'vue'
import { requestCharacterRefreshIfDue } from '@/core/root/character-refresher'
import type { RoomConversation, RoomReveal } from '../contracts'

const IDLE_MS = 4000

/** A chat that has gone quiet is the moment for a character's life to go on. */
export function useIdleTrigger(
  { isDirect, isReadOnly, directContext, messages, messagePage }: RoomConversation,
  { isInFront, isAnswering }: Pick<RoomReveal, 'isInFront' | 'isAnswering'>,
  /** The user writes, speaks or looks something up, or there is nothing to be quiet about. */
  isBusy: () => boolean,
): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const idlePeer = computed(() => {
    const isQuiet =
      isDirect.value &&
      !isReadOnly.value &&
      isInFront.value &&
      !isAnswering.value &&
      !messagePage.value?.loadingOlder &&
      !isBusy()
    return (isQuiet && directContext.value?.peerCharacterId) || null
  })

  function arm(isSecondTry = false): void {
    clearTimeout(timer)
    const characterId = idlePeer.value
    if (!characterId) return
    timer = setTimeout(() => {
      requestCharacterRefreshIfDue(characterId).catch(
        () => isSecondTry || idlePeer.value !== characterId || arm(true),
      )
    }, IDLE_MS)
  }
  watch([idlePeer, () => messages.value.length], () => arm(), { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
}

/*
 * Keeps the list of bubbles that the room shows for its own sends, and gives the sending code the
 * few operations that change it. Changes replace the array and the changed bubble instead of
 * writing into them, so a bubble object held across an await can be out of date. Callers therefore
 * keep the tempId and use find again.
 */
import type { Ref } from 'vue'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { TempBubble } from '../../data/rules/temp-bubble'

export type TempBubbles = ReturnType<typeof useTempBubbles>

/** The room's own bubbles until the server's take their place. Whoever waited looks its bubble up again. */
export function useTempBubbles(temps: Ref<TempBubble[]>) {
  const mask = useEffectiveMask()

  const find = (tempId: string) => temps.value.find((temp) => temp.tempId === tempId)

  function dropWhere(isDropped: (temp: TempBubble) => boolean): void {
    // The array is replaced only if something really goes, so watchers of temps aren't woken for
    // nothing.
    if (temps.value.some(isDropped)) temps.value = temps.value.filter((temp) => !isDropped(temp))
  }

  function add(tempId: string, body: string, more: Partial<TempBubble> = {}): void {
    // Sender and time are taken now, so a later change of mask leaves this bubble as it is. Since
    // more is spread last, a restored bubble can bring its own createdAt and status.
    const temp: TempBubble = {
      tempId,
      body,
      createdAt: new Date().toISOString(),
      senderCharacterId: mask.characterId.value,
      senderDisplayName: mask.displayName.value,
      senderAvatarUrl: mask.avatarUrl.value,
      status: 'pending',
      errorText: '',
      ...more,
    }
    temps.value = [...temps.value, temp]
  }

  function patch(tempId: string, changes: Partial<TempBubble>): void {
    // An answer may come after its bubble has been removed. Then nothing is written, and the
    // bubble doesn't come back.
    if (!find(tempId)) return
    temps.value = temps.value.map((temp) => (temp.tempId === tempId ? { ...temp, ...changes } : temp))
  }

  return {
    find,
    add,
    patch,
    dropWhere,
    remove: (tempId: string) => dropWhere((temp) => temp.tempId === tempId),
    fail: (tempId: string, errorText: string) => patch(tempId, { status: 'failed', errorText }),
    /** Back as it was, now on its way again. */
    restart(temp: TempBubble): void {
      // The marks of a block are taken out altogether, or dropWhere calls that look for
      // sendErrorCode would sweep away a bubble that is on its way again.
      const { sendErrorCode: _code, dmBlockFailureKind: _kind, ...rest } = temp
      const again: TempBubble = { ...rest, status: 'pending', errorText: '' }
      // A bubble still in the list keeps its place, and one that was dropped is added at the end.
      if (find(temp.tempId)) {
        temps.value = temps.value.map((each) => (each.tempId === temp.tempId ? again : each))
      } else {
        temps.value = [...temps.value, again]
      }
    },
  }
}

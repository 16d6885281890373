import { onScopeDispose } from 'vue'
import { gateOutgoingText, useCrisisGateState } from '@/account/data/crisis-gate'
import type { RoomConversation } from '../contracts'

/** Everything that the user writes passes here. Tells whether it went out. */
export function useOutgoingGate(room: RoomConversation, isSendable: (text: string) => boolean) {
  const crisis = useCrisisGateState()
  let isGone = false
  let sentCount = 0
  onScopeDispose(() => (isGone = true))

  return function passGate(text: string, send: () => void): 'sent' | 'held' | 'blocked' {
    const conversationId = room.conversationId.value
    const sendHere = () => {
      // Held back long ago, perhaps, and said again in another chat.
      if (isGone || room.conversationId.value !== conversationId) return
      sentCount += 1
      send()
    }
    const before = sentCount
    const answer = gateOutgoingText(text, sendHere, () => isSendable(text))
    if (answer === 'blocked') return answer
    const isReleased = answer === 'held' && !crisis.pending
    if (answer === 'proceed' || (isReleased && sentCount === before)) sendHere()
    return sentCount > before ? 'sent' : 'held'
  }
}

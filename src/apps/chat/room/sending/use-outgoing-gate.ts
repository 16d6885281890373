import { onScopeDispose } from 'vue'
import { gateOutgoingText, useCrisisGateState } from '@/account/data/crisis-gate'
import type { RoomConversation } from '../contracts'

export type GateResult = 'sent' | 'held' | 'blocked'

/** Everything that the user writes passes here. Tells whether it went out. */
export function useOutgoingGate(room: RoomConversation, isSendable: (text: string) => boolean) {
  const crisis = useCrisisGateState()
  let isGone = false
  let sentCount = 0
  onScopeDispose(() => (isGone = true))

  function passGate(text: string, send: () => void): GateResult {
    const conversationId = room.conversationId.value
    const before = sentCount
    const sendLater = () => {
      // Held back in another chat, perhaps, from which the user has gone.
      if (!isGone && room.conversationId.value === conversationId) passGate(text, send)
    }
    const answer = gateOutgoingText(text, sendLater, () => isSendable(text))
    if (answer === 'blocked') return answer
    if (answer === 'proceed') {
      sentCount += 1
      send()
    }
    if (sentCount > before) return 'sent'
    return crisis.pending ? 'held' : passGate(text, send)
  }

  return passGate
}

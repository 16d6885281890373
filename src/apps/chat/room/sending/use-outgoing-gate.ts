import { onScopeDispose } from 'vue'
import { gateOutgoingText, useCrisisGateState } from '@/account/data/crisis-gate'
import type { RoomConversation } from '../contracts'

export type GateResult = 'sent' | 'held' | 'blocked'

/** Everything that the user writes passes here. Tells whether it went out. */
export function useOutgoingGate(room: RoomConversation, isSendable: (text: string) => boolean) {
  const crisis = useCrisisGateState()
  let isGone = false
  /** What became of a held text that was let out meanwhile. */
  let answered: GateResult | null = null
  onScopeDispose(() => (isGone = true))

  function passGate(text: string, send: () => void): GateResult {
    const conversationId = room.conversationId.value
    answered = null
    const sendLater = () => {
      // Held back in another chat, perhaps, from which the user has gone.
      if (!isGone && room.conversationId.value === conversationId) passGate(text, send)
    }
    const answer = gateOutgoingText(text, sendLater, () => isSendable(text))
    if (answer === 'proceed') send()
    if (answer !== 'held') return (answered = answer === 'proceed' ? 'sent' : 'blocked')
    return answered ?? (crisis.pending ? 'held' : passGate(text, send))
  }

  return passGate
}

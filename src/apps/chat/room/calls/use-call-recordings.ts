/*
 * Opens the recording page of a voice call from its chat message. The call id comes from the
 * message, a local path is looked up unless the recording is still pending, and navigation happens
 * only when `canOpenVoiceCallRecording` agrees.
 */
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { getVoiceCallRecordingPath } from '@/voice/data/call-recording-path'
import {
  canOpenVoiceCallRecording,
  hasKeptCallRecording,
  isCallRecordingPending,
} from '@/voice/data/call-recordings'
import type { ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import { CHAT_APP_ID } from '../../data/chat-state'
import { voiceCallIdOfMessage } from '../../data/rules/voice-call-tips'
import type { RoomFacts } from '../page/use-room-conversation'
import { peerProps } from './peer-props'

/** The line of an ended call leads to its recording, where there is one. */
export function useCallRecordings(room: RoomFacts) {
  const { navigate } = useShellNavigation()

  return async function openCallRecording(message: ChatBubbleMessage): Promise<void> {
    const voiceCallId = voiceCallIdOfMessage(message)
    // Kept from before the wait: if the user has switched or left the chat by the time the path is
    // known, no page may open over the new one.
    const conversationLocalId = room.conversationId.value
    if (!voiceCallId || !conversationLocalId) return
    const pending = isCallRecordingPending(voiceCallId)
    const localPath = pending ? '' : await getVoiceCallRecordingPath(voiceCallId)
    const remembered = hasKeptCallRecording(voiceCallId)
    const isHere = room.conversationId.value === conversationLocalId && !room.isLeft.value
    if (!isHere || !canOpenVoiceCallRecording({ voiceCallId, pending, localPath, remembered })) return
    const { peerCharacterId } = room
    navigate(CHAT_APP_ID, 'VoiceCallRecording', {
      voiceCallId,
      ...(peerCharacterId.value && { peerCharacterId: peerCharacterId.value }),
      ...peerProps(room),
    })
  }
}

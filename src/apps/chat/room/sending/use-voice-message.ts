import { onScopeDispose } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { newClientId } from '@/platform/client-ids'
import { trackJourneyEvent } from '@/platform/journey-events'
import { uploadVoiceFile } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatSendContext } from '../../data/rules/send-context'
import type { RoomConversation } from '../contracts'
import type { MessageSends } from './use-message-sends'
import type { useOutgoingGate } from './use-outgoing-gate'
import type { TempBubbles } from './use-temp-bubbles'

const SECONDS = { least: 1, most: 60, leastBound: 0.1 }
const FALLBACK_TYPE = 'audio/mp4'

/** What the user has said, as recognised. */
export interface SpokenMessage {
  transcript: string
  durationMs?: number | null
  audioMimeType?: string | null
  audioFilename?: string | null
}

/** The phone's recording of it and the player of the chat, as far as sending needs them. */
export interface VoiceTools<Spoken extends SpokenMessage> {
  readRecording(spoken: Spoken): Promise<Blob | null>
  discardRecording(spoken: Spoken): void
  /** At once when that bubble isn't playing. */
  whenPlaybackEnds(bubbleId: string, callback: () => void): void
  releaseLocalUrl(url: string): void
}

/** Where the user was when the recording ended: the words go there, wherever the user is by then. */
export interface SpokenTo {
  conversationId?: string
  context?: ChatSendContext | null
}

/** Sends the words at once and hands their recording in afterwards. */
export function useVoiceMessage<Spoken extends SpokenMessage>(
  room: RoomConversation,
  bubbles: TempBubbles,
  sends: MessageSends,
  passGate: ReturnType<typeof useOutgoingGate>,
  tools: VoiceTools<Spoken>,
) {
  const wechat = useWechat()
  const previews = new Map<string, string>()

  function releasePreview(tempId: string): void {
    const url = previews.get(tempId)
    previews.delete(tempId)
    if (url) tools.releaseLocalUrl(url)
  }

  /** The bubble plays the recording until the server's copy is there. */
  function showPreview(tempId: string, recording: Blob): void {
    const temp = bubbles.find(tempId)
    if (!temp) return
    const voiceUrl = URL.createObjectURL(recording)
    previews.set(tempId, voiceUrl)
    bubbles.patch(tempId, { metadata: { ...temp.metadata, voiceUrl, localVoicePreview: true } })
  }

  async function handIn(messageId: string, tempId: string, recording: Blob, spoken: Spoken): Promise<void> {
    const { durationMs, audioFilename } = spoken
    const mimeType = spoken.audioMimeType || recording.type || FALLBACK_TYPE
    const facts = { durationMs: roundedMs(spoken), blobSize: recording.size, mimeType }
    trackJourneyEvent('wechat.voice_attachment_upload_started', facts)
    let objectKey = ''
    try {
      const uploaded = await uploadVoiceFile(recording, audioFilename || 'wechat-voice', mimeType)
      objectKey = uploaded.objectKey
      await wechat.bindUserVoiceAttachment(messageId, {
        objectKey,
        voiceUrl: uploaded.url,
        ...(durationMs && { duration: clamp(durationMs / 1000, SECONDS.leastBound) }),
      })
    } catch {
      const phase = objectKey ? 'bind' : 'upload'
      const errorCode = `voice_attachment_${phase}_failed`
      trackJourneyEvent('wechat.voice_attachment_upload_failed', { ...facts, phase, errorCode })
      if (objectKey) await deleteUploadedMedia(objectKey).catch(() => undefined)
      return
    }
    tools.whenPlaybackEnds(`temp:${tempId}`, () => {
      releasePreview(tempId)
      bubbles.remove(tempId)
    })
    trackJourneyEvent('wechat.voice_attachment_upload_succeeded', facts)
  }

  async function send(spoken: Spoken, conversationId: string, context?: ChatSendContext | null) {
    const tempId = newClientId()
    const { transcript: body, durationMs } = spoken
    const seconds =
      durationMs && durationMs > 0 ? clamp(Math.round(durationMs / 1000), SECONDS.least) : undefined
    const metadata = seconds ? { displayDuration: seconds } : undefined
    if (room.conversationId.value === conversationId) {
      bubbles.add(tempId, body, { messageKind: 'voice', metadata })
    }
    const reading = tools.readRecording(spoken).catch(() => null)
    const delivered = await sends.sendVoice({ conversationId, tempId, body }, seconds, context)
    const recording = await reading
    if (!delivered) return
    if (!delivered.messageId) {
      trackJourneyEvent('wechat.voice_attachment_upload_failed', {
        durationMs: roundedMs(spoken),
        blobSize: 0,
        mimeType: spoken.audioMimeType || FALLBACK_TYPE,
        phase: 'ack',
        errorCode: 'voice_message_id_missing',
      })
      return
    }
    if (!recording) return
    showPreview(tempId, recording)
    await handIn(delivered.messageId, tempId, recording, spoken)
  }

  onScopeDispose(() => [...previews.keys()].forEach(releasePreview))

  return {
    sendSpokenMessage(spoken: Spoken, to: SpokenTo = {}): void {
      const conversationId = to.conversationId || room.conversationId.value
      if (!conversationId) return tools.discardRecording(spoken)
      const answer = passGate(spoken.transcript, () => void send(spoken, conversationId, to.context))
      if (answer !== 'blocked') return
      tools.discardRecording(spoken)
      showCwGlobalToast(SEND_BLOCKED_MESSAGE)
    },
    /** A bubble that is still there keeps its sound. */
    releaseOrphanedPreviews(): void {
      for (const tempId of previews.keys()) if (!bubbles.find(tempId)) releasePreview(tempId)
    },
  }
}

function clamp(seconds: number, least: number): number {
  return Math.min(SECONDS.most, Math.max(least, seconds))
}

function roundedMs({ durationMs }: SpokenMessage): number | null {
  return typeof durationMs === 'number' ? Math.round(durationMs) : null
}

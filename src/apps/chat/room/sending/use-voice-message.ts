/*
 * Sends the transcript of a spoken message first and attaches the recording once the server has
 * given the message an id. What was said waits under its tempId until the words are delivered, so
 * that a second try can still find the recording. Then the bubble gets a local preview, the file
 * is uploaded and bound to the message, and the bubble goes when its playback has ended. A failure
 * of the recording doesn't touch the words already sent.
 */
import { onScopeDispose } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { newClientId } from '@/platform/client-ids'
import { trackJourneyEvent } from '@/platform/journey-events'
import {
  discardSpeechAudioFile,
  readSpeechRecordingAudio,
  type SpeechRecording,
} from '@/ui/speech/speech-recording'
import type { SpeechInputResult } from '@/ui/speech/speech-types'
import { uploadVoiceFile } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatSendContext } from '../../data/rules/send-context'
import { releaseLocalVoiceUrl, whenWechatVoicePlaybackEnds } from '../bubbles/voice-playback'
import type { RoomConversation } from '../contracts'
import type { MessageSends, Written } from './use-message-sends'
import type { useOutgoingGate } from './use-outgoing-gate'
import type { TempBubbles } from './use-temp-bubbles'

/**
 * Bounds in seconds: least is for the whole seconds shown in the bubble, leastBound for the exact
 * length sent with the recording, and most for both.
 */
const SECONDS = { least: 1, most: 60, leastBound: 0.1 }
const FALLBACK_TYPE = 'audio/mp4'

/** Where the user was when the recording ended: the words go there, wherever the user is by then. */
export interface SpokenTo {
  conversationId?: string
  context?: ChatSendContext | null
}

interface Said {
  spoken: SpeechInputResult
  /** The phone gives it away only once. */
  recording: Promise<SpeechRecording | null>
}

/** Sends the words at once and hands their recording in afterwards. */
export function useVoiceMessage(
  room: RoomConversation,
  bubbles: TempBubbles,
  sends: MessageSends,
  passGate: ReturnType<typeof useOutgoingGate>,
) {
  const wechat = useWechat()
  // Object URLs by tempId. Each keeps its recording in memory until it is released, so whatever
  // enters here must leave through releasePreview.
  const previews = new Map<string, string>()
  /** What was said, by bubble, until its words have arrived. */
  const waiting = new Map<string, Said>()

  function releasePreview(tempId: string): void {
    const url = previews.get(tempId)
    previews.delete(tempId)
    if (url) releaseLocalVoiceUrl(url)
  }

  /** The bubble plays the recording until the server's copy is there. */
  function showPreview(tempId: string, recording: Blob): void {
    const temp = bubbles.find(tempId)
    // Words spoken for another chat have no bubble in this room. No URL is created then, but the
    // recording is still handed in.
    if (!temp) return
    const voiceUrl = URL.createObjectURL(recording)
    previews.set(tempId, voiceUrl)
    bubbles.patch(tempId, { metadata: { ...temp.metadata, voiceUrl, localVoicePreview: true } })
  }

  async function handIn(
    messageId: string,
    tempId: string,
    recording: SpeechRecording,
    spoken: SpeechInputResult,
  ): Promise<void> {
    const { durationMs } = spoken
    const { blob, mimeType, filename } = recording
    const facts = { durationMs: roundedMs(spoken), blobSize: blob.size, mimeType }
    trackJourneyEvent('wechat.voice_attachment_upload_started', facts)
    // Stays empty until the upload has succeeded, which is how the catch tells a failed upload
    // from a failed binding.
    let objectKey = ''
    try {
      const uploaded = await uploadVoiceFile(blob, filename || 'wechat-voice', mimeType)
      objectKey = uploaded.objectKey
      // An unknown or zero length is left out of the call. Otherwise it is kept between 0.1 and 60
      // seconds: 40 ms becomes 0.1, and 75000 ms becomes 60.
      await wechat.bindUserVoiceAttachment(messageId, {
        objectKey,
        voiceUrl: uploaded.url,
        ...(durationMs && { duration: clamp(durationMs / 1000, SECONDS.leastBound) }),
      })
    } catch {
      const phase = objectKey ? 'bind' : 'upload'
      const errorCode = `voice_attachment_${phase}_failed`
      trackJourneyEvent('wechat.voice_attachment_upload_failed', { ...facts, phase, errorCode })
      // An uploaded file that no message refers to is deleted again. A failure of the deletion is
      // swallowed, so handIn doesn't reject because of it.
      if (objectKey) await deleteUploadedMedia(objectKey).catch(() => undefined)
      return
    }
    // Reached only after a successful binding. Removing the bubble earlier would cut off a
    // recording that is being played.
    whenWechatVoicePlaybackEnds(`temp:${tempId}`, () => {
      releasePreview(tempId)
      bubbles.remove(tempId)
    })
    trackJourneyEvent('wechat.voice_attachment_upload_succeeded', facts)
  }

  async function send(spoken: SpeechInputResult, conversationId: string, context?: ChatSendContext | null) {
    const tempId = newClientId()
    const { transcript: body, durationMs } = spoken
    // At least one second is shown: 400 ms rounds to 0 and is raised to 1. Without a positive
    // length no duration is given.
    const seconds =
      durationMs && durationMs > 0 ? clamp(Math.round(durationMs / 1000), SECONDS.least) : undefined
    const metadata = seconds ? { displayDuration: seconds } : undefined
    // The user may have moved to another chat since speaking, and a bubble here would then stand
    // in the wrong one.
    if (room.conversationId.value === conversationId) {
      bubbles.add(tempId, body, { messageKind: 'voice', metadata })
    }
    // Stored before deliver, which looks it up after the send. The catch is attached right away,
    // so a recording that can't be read counts as none and the words still go.
    waiting.set(tempId, { spoken, recording: readSpeechRecordingAudio(spoken).catch(() => null) })
    await deliver({ conversationId, tempId, body }, seconds, context)
  }

  async function deliver(written: Written, seconds?: number, context?: ChatSendContext | null) {
    const { tempId } = written
    const delivered = await sends.sendVoice(written, seconds, context)
    const said = waiting.get(tempId)
    // After a failed send the entry stays for resendVoice. Without an entry there is no recording
    // to attach.
    if (!delivered || !said) return
    // Removed before the next await, so a second delivery of the same message can't hand the
    // recording in twice.
    waiting.delete(tempId)
    const { spoken } = said
    const recording = await said.recording
    // The words have arrived, but without a message id there is nothing to bind the recording to.
    // That is tracked as a failure of the 'ack' phase.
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
    showPreview(tempId, recording.blob)
    await handIn(delivered.messageId, tempId, recording, spoken)
  }

  // The keys are copied first because releasePreview deletes from the map while the loop runs.
  onScopeDispose(() => [...previews.keys()].forEach(releasePreview))

  return {
    sendSpokenMessage(spoken: SpeechInputResult, to: SpokenTo = {}): void {
      const conversationId = to.conversationId || room.conversationId.value
      if (!conversationId) return discardSpeechAudioFile(spoken)
      // The conversation was fixed above, so the words go there even if the gate runs this step
      // after the user has moved on.
      const answer = passGate(spoken.transcript, () => void send(spoken, conversationId, to.context))
      // A blocked message will not be sent, so its recording is discarded. Other answers leave the
      // recording alone.
      if (answer !== 'blocked') return
      discardSpeechAudioFile(spoken)
      showCwGlobalToast(SEND_BLOCKED_MESSAGE)
    },
    /** Another try, with the recording if this page has it still. */
    resendVoice: (written: Written, seconds?: number) => void deliver(written, seconds),
    /** A bubble that is still there keeps its sound. */
    releaseOrphanedPreviews(): void {
      // Deleting the current key while walking a Map is allowed and skips no other entry.
      for (const tempId of previews.keys()) if (!bubbles.find(tempId)) releasePreview(tempId)
    },
  }
}

function clamp(seconds: number, least: number): number {
  return Math.min(SECONDS.most, Math.max(least, seconds))
}

function roundedMs({ durationMs }: SpeechInputResult): number | null {
  return typeof durationMs === 'number' ? Math.round(durationMs) : null
}

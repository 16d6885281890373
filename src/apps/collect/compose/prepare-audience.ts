/*
 * Puts an entry's media into words for the invited reader and passes them on with
 * markAudienceReady: a transcript for a recording, descriptions for photos. It runs apart from the
 * saving, so the caller gets no promise to wait for. A failure, or an answer that the audience was
 * dropped, shows as the same toast and leaves the entry alone.
 */
import { useCollect } from '@/core/root/use-collect'
import { newClientId } from '@/platform/client-ids'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { transcribeRecording } from '../voice-entry/transcribe-recording'

export const AUDIENCE_SKIPPED_TEXT = '先存下来了，这次没有邀请'

export interface AudiencePreparation {
  itemId: string
  folderId: string
  mode: 'audio' | 'image'
  recording: { blob: Blob; mimeType: string } | null
  audioObjectKey: string
  imageObjectKeys: readonly string[]
}

/** Tells the invited reader what a recording says or a photo shows. Nobody waits for it. */
export function prepareAudienceInBackground(input: AudiencePreparation): void {
  // The copy is made before this function returns. slice gives a blob without a type unless one is
  // passed, hence the third argument.
  const { recording } = input
  // The composer lets go of its own.
  const copy = recording && { ...recording, blob: recording.blob.slice(0, undefined, recording.blob.type) }
  prepare({ ...input, recording: copy }).catch(() => showCwGlobalToast(AUDIENCE_SKIPPED_TEXT))
}

async function prepare(input: AudiencePreparation): Promise<void> {
  const { actions, api } = useCollect()
  const { itemId, folderId, mode, recording, audioObjectKey } = input
  const view: { transcript?: string; descriptions?: Awaited<ReturnType<typeof api.describeMedia>> } = {}
  if (mode === 'audio') {
    const objectKey = audioObjectKey.trim()
    if (!objectKey) throw new Error('collect_audio_missing')
    const transcribeCloud = (key: string) => api.transcribeMedia(key)
    view.transcript = await transcribeRecording({ ...recording, objectKey, transcribeCloud })
  } else {
    const keys = input.imageObjectKeys.map((key) => key.trim()).filter(Boolean)
    // Blank keys are gone by now, so ['a', ' '] goes on as ['a']. With none left, this ends in the
    // toast and the reader isn't announced.
    if (!keys.length) throw new Error('collect_image_missing')
    view.descriptions = await api.describeMedia(keys)
  }
  const { audienceDropped } = await actions.markAudienceReady({ itemId, folderId, ...view }, newClientId())
  if (audienceDropped) showCwGlobalToast(AUDIENCE_SKIPPED_TEXT)
}

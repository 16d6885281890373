/*
 * Saves a composer's input by one of four ways: a new entry, a new comment, a change of the body
 * alone, or a change of a hand-written entry. A new entry uploads its files first, then sends
 * itself, and then starts the invitation without waiting for it. State is kept between calls for
 * one case, a send whose answer was lost, so a retry has to go through the same
 * useCollectManualSubmit result to be recognised.
 */
import { useCollect } from '@/core/root/use-collect'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import { relatedCharacterRef } from '@/ui/collect/collect-rules'
import { uploadImage, uploadVoiceFile } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { COLLECT_APP_ID } from '../data/collect-records'
import type { CollectIngestMedia } from '../data/ingest-input'
import { isCollectedEntry, type ManualEntrySubmitInput } from './manual-entry'
import { AUDIENCE_SKIPPED_TEXT, prepareAudienceInBackground } from './prepare-audience'

const SAVE_FAILED_TEXT = '保存失败'

/**
 * An answer without an id counts as a failed save, even though the call itself succeeded.
 */
const savedId = ({ collectionItemId }: { collectionItemId?: string | null }): string => {
  if (!collectionItemId) throw new Error(SAVE_FAILED_TEXT)
  return collectionItemId
}

/** Saves what the composer holds and answers the entry's id. */
export function useCollectManualSubmit() {
  const { actions } = useCollect()
  const { characterId, displayName } = useEffectiveMask()
  // Read anew at each send, so it follows a change of persona after setup.
  const persona = () => relatedCharacterRef(characterId.value, displayName.value)

  async function changeBody({ folderId, bodyText }: ManualEntrySubmitInput, itemId: string): Promise<string> {
    await actions.updateItemBody({ itemId, folderId, bodyText: bodyText.trim() }, newClientId())
    return itemId
  }

  async function changeEntry(input: ManualEntrySubmitInput, itemId: string): Promise<string> {
    const { folderId, title, bodyText, occurredAt } = input
    const texts = { title: title.trim(), bodyText: bodyText.trim() }
    await actions.updateManualItem({ itemId, folderId, occurredAt, ...texts, ...persona() }, newClientId())
    return itemId
  }

  async function addComment(input: ManualEntrySubmitInput): Promise<string> {
    const hostItemId = input.hostItemId.trim()
    if (!hostItemId) throw new Error('收藏条目无效')
    const { folderId, bodyText, parentCommentItemId, audience } = input
    // Spreading an empty parent id or a null audience adds no fields, so a comment without them
    // leaves them out altogether.
    const comment = {
      hostItemId,
      folderId,
      bodyText: bodyText.trim(),
      ...(parentCommentItemId && { parentCommentItemId }),
      ...persona(),
      ...audience,
    }
    const ack = await actions.createComment(comment)
    const itemId = savedId(ack)
    if (audience && ack.audienceDropped) showCwGlobalToast(AUDIENCE_SKIPPED_TEXT)
    return itemId
  }

  /** Its answer was lost: sent again it has the same files and the same time, and so is saved once. */
  let lost: { content: unknown[]; occurredAt: string; media: CollectIngestMedia[] } | null = null

  async function addEntry(input: ManualEntrySubmitInput): Promise<string> {
    const { folderId, mode, title, bodyText, audience } = input
    const content = contentOf(input)
    // Parts are compared with ===, so the words match as one string, but files and the recording
    // only as the very same objects. A photo picked again is a new File and makes a new entry.
    const known = lost?.content.every((part, index) => part === content[index]) ? lost : null
    const { occurredAt, media } = known ?? { occurredAt: input.occurredAt, media: [] }
    // Set again only if this try goes unanswered too. If the content differs, the earlier files
    // are left alone, since that entry may have been saved with them.
    lost = null
    // Tells a failed upload from a failed send: before the send no entry can own the files, so
    // those that arrived are deleted.
    let isSent = false
    try {
      // A retry brings its media along and skips the upload. Otherwise the array is filled in
      // place, so the catch below knows what has arrived even if a later file fails.
      if (!media.length) await uploadMedia(input, media)
      const entry = {
        sourceKind: 'manual',
        sourceAppId: COLLECT_APP_ID,
        folderId,
        title: mode === 'text' ? '' : title.trim(),
        bodyText: bodyText.trim(),
        occurredAt,
        ...persona(),
        ...audience,
        media,
      }
      isSent = true
      const ack = await actions.ingest(entry, undefined, { refreshPrefix: false })
      const itemId = savedId(ack)
      if (audience && ack.audienceDropped) showCwGlobalToast(AUDIENCE_SKIPPED_TEXT)
      else if (audience) void invite(input, itemId, ack.collectionFolderId || folderId, media)
      return itemId
    } catch (error) {
      // The entry may be there all the same, and then the files are its own.
      if (isSent && callOutcome(error) === 'unanswered') lost = { content, occurredAt, media }
      else for (const { objectKey } of media) deleteUploadedMedia(objectKey).catch(() => undefined)
      throw error
    }
  }

  async function invite(
    { mode, audio }: ManualEntrySubmitInput,
    itemId: string,
    folderId: string,
    uploaded: readonly CollectIngestMedia[],
  ): Promise<void> {
    // Entries without a recording or photos have nothing to be put into words.
    if (mode !== 'audio' && mode !== 'image') return
    // The recording is let go of as soon as the entry is saved.
    const recording = audio && { blob: audio.blob, mimeType: audio.mimeType }
    // A failed refresh becomes null, so the invitation can go on with the media that were just
    // uploaded. If the refreshed item has media, those are used.
    const item = await actions.refreshItemIntoLoadedPrefix(itemId, folderId).catch(() => null)
    const media = item?.media.length ? item.media : uploaded
    const keysOf = (wanted: string) =>
      media.filter(({ kind }) => kind === wanted).map(({ objectKey }) => objectKey)
    prepareAudienceInBackground({
      itemId,
      folderId,
      mode,
      recording,
      audioObjectKey: keysOf('audio')[0] ?? '',
      imageObjectKeys: keysOf('image'),
    })
  }

  return {
    submit(input: ManualEntrySubmitInput): Promise<string> {
      const { editingItem, mode } = input
      if (!editingItem) return mode === 'comment' ? addComment(input) : addEntry(input)
      // The stored item decides, not the mode: a comment or a collected entry keeps its title and
      // date, whatever the input holds for them.
      const isOnlyText = editingItem.contentType === 'comment' || isCollectedEntry(editingItem)
      return isOnlyText ? changeBody(input, editingItem.id) : changeEntry(input, editingItem.id)
    },
  }
}

/** What makes it this entry. One of today has the time at which it is sent, so only the day counts. */
function contentOf({ audio, imageFiles, ...input }: ManualEntrySubmitInput): unknown[] {
  const { folderId, mode, title, bodyText, occurredAt, audience } = input
  // The first ten characters of the time are its date, so 2026-01-01T00:00:00 and
  // 2026-01-01T00:00:30 give the same words.
  const words = JSON.stringify([folderId, mode, title, bodyText, occurredAt.slice(0, 10), audience])
  // The comparison in addEntry runs over the lost parts only, so without the count a retry with
  // one photo more would pass for the same entry, and the new photo would be missing.
  return [words, imageFiles.length, audio?.blob, ...imageFiles]
}

/** One after another; `media` holds what has arrived, also when the next one fails. */
async function uploadMedia(
  { mode, imageFiles, audio }: ManualEntrySubmitInput,
  media: CollectIngestMedia[],
): Promise<void> {
  if (mode === 'image') {
    for (const file of imageFiles) {
      const { objectKey } = await uploadImage(file, 'collect-image')
      media.push({ kind: 'image', objectKey })
    }
  }
  if (mode === 'audio' && audio) {
    const { objectKey } = await uploadVoiceFile(audio.blob, 'collect-recording', audio.mimeType)
    media.push({ kind: 'audio', objectKey, durationMs: audio.durationMs })
  }
}

/*
 * Decides what the frame of a moment's photo shows, what its button says and which photos can be
 * leafed through. The functions work only on what they are given and keep no state; withIdlePhoto
 * returns a changed copy.
 */
import type { CharacterMoment, MomentPhoto, MomentRecord } from '../data/moment-records'

export interface MomentPhotoFrameFlags {
  photoStalled: boolean
  photoBusy: boolean
  /** The ring goes on until the new picture can be seen. */
  progressArmed: boolean
  hasImageUrl: boolean
  pixelsReady: boolean
  imageFailed: boolean
}

export interface MomentPhotoPreviewItem {
  id: string
  src: string
  at?: string
}

type Pictured = { momentPhoto: MomentPhoto } | null | undefined

export const isPhotoBlockedNoReference = (moment: Pictured): boolean =>
  moment?.momentPhoto.status === 'blocked' && moment.momentPhoto.errorCode === 'no_reference'

export function momentPhotoDisplayState(flags: MomentPhotoFrameFlags): 'ring' | 'empty' | 'photo' {
  const { photoStalled, photoBusy, progressArmed, hasImageUrl, pixelsReady, imageFailed } = flags
  // Without progressArmed a picture whose pixels aren't ready counts as a photo at once and gets
  // no ring.
  const isLoading = progressArmed && hasImageUrl && !pixelsReady && !imageFailed
  // A stalled photo never shows the ring, even while photoBusy is set: what can be seen is the
  // picture there is, or the empty frame.
  if (!photoStalled && (photoBusy || isLoading)) return 'ring'
  return hasImageUrl && !imageFailed ? 'photo' : 'empty'
}

export function momentPhotoActionLabel(moment: Pictured, hasStalled = false): string {
  const { status = 'idle', errorCode = '' } = moment?.momentPhoto ?? {}
  if (status === 'processing') return hasStalled ? '失败，请重新查看' : '正在开启上帝视角'
  // Asked before the last line, where every blocked photo would get the plain 查看.
  if (isPhotoBlockedNoReference(moment)) return '还没有 Ta 的照片，去上传'
  return status === 'failed' && errorCode !== 'battery_insufficient' ? '重试' : '查看'
}

export const momentPhotoUrl = (record: Pictured): string => record?.momentPhoto.imageUrl.trim() ?? ''

/** All photos that can be leafed through; the one that was tapped is among them in any case. */
export function momentPhotoPreviewItems(
  records: readonly MomentRecord[],
  current?: MomentPhotoPreviewItem,
): MomentPhotoPreviewItem[] {
  const items = records.flatMap((record) => {
    const src = momentPhotoUrl(record)
    if (!record.recordId || !src || record.momentPhoto.status !== 'completed') return []
    return [photoPreviewItem(record.recordId, src, record.createdAt)]
  })
  // With a and the unfinished b among the records and c tapped, the result is c, a. Had a been
  // tapped, it would not be added a second time.
  const isMissing = current?.id && current.src && !items.some(({ id }) => id === current.id)
  return isMissing ? [current, ...items] : items
}

export const photoPreviewItem = (id: string, src: string, at?: string | null): MomentPhotoPreviewItem =>
  at ? { id, src, at } : { id, src }

/** Until it has a reference photo, a character can't be pictured; now it has one. */
export function withIdlePhoto(moment: CharacterMoment): CharacterMoment {
  // Address and key are emptied along with the status, so that nothing of an earlier picture is
  // left. The moment passed in stays as it is.
  const momentPhoto = {
    ...moment.momentPhoto,
    status: 'idle',
    imageUrl: '',
    objectKey: '',
    errorCode: '',
  } as const
  return { ...moment, momentPhoto }
}

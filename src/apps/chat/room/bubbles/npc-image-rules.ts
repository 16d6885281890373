/*
 * Tells from a photo message at which stage it is, what panel stands in for a missing picture and
 * whose reference pictures it calls for. The functions keep no state and build on shared rules for
 * failures and blocked photos. The panel is told whether the people have pictures, which another
 * function here can work out from a lookup.
 */
import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isImageResendFresh } from '../../data/rules/npc-image-rules'
import {
  isBatteryFailure,
  npcImageBlockedInfo,
  npcImageCastCharacterIds,
  npcImageFailureText,
} from './npc-image-texts'

type Photo = Pick<ChatMessage, 'messageKind' | 'metadata'>
type SentPhoto = Photo & Pick<ChatMessage, 'senderCharacterId'>

/** `caption`: there is no picture, and none is being made. */
export type NpcImageStage = 'caption' | 'generating' | 'photo' | 'battery' | 'download_failed'

export interface NpcImageActionPanel {
  hint: string
  /** Empty for a panel that only tells. */
  button: string
  kind: 'retry' | 'cast' | 'upload' | 'none'
}

export function npcImageStage(
  message: Photo,
  { pending = false, now = Date.now() }: { pending?: boolean; now?: number } = {},
): NpcImageStage {
  const { messageKind, metadata } = message
  if (messageKind !== 'image') return 'caption'
  // Checked before the address, because a photo that is sent again can still have its old picture,
  // which would otherwise show as finished.
  if (pending || isImageResendFresh(metadata, now)) return 'generating'
  if (trimmedText(metadata?.imageUrl)) return 'photo'
  const status = trimmedText(metadata?.imageGenerateStatus)
  // A shot without a status counts as begun; with the status 'blocked' the same shot ends as
  // 'caption'.
  if (status === 'processing' || (!status && trimmedText(metadata?.imageShot))) return 'generating'
  // Must come before the next line, whose failure text is also set for a battery failure.
  if (isBatteryFailure(message)) return 'battery'
  return npcImageFailureText(message) ? 'download_failed' : 'caption'
}

/** A photo that a character takes: it arrives before its picture. */
export function isCharacterPhoto({
  side,
  messageKind,
  metadata,
}: Photo & Pick<ChatMessage, 'side'>): boolean {
  const isTaken = trimmedText(metadata?.imageGenerateStatus) || trimmedText(metadata?.imageShot)
  // The address isn't looked at, so this stays true once the picture is there.
  return side === 'npc' && messageKind === 'image' && isTaken !== ''
}

export function isCompletedNpcImage(message: Photo & Pick<ChatMessage, 'side' | 'isRevoked'>): boolean {
  const { side, messageKind, isRevoked, metadata } = message
  return (
    side === 'npc' &&
    messageKind === 'image' &&
    !isRevoked &&
    metadata?.imageGenerateStatus === 'completed' &&
    trimmedText(metadata.imageUrl) !== ''
  )
}

/** Everybody in the photo, or else who sent it. */
export function imagePeopleOf(message: SentPhoto): string[] {
  // At most eight ids, trimmed and without repeats; the sender counts when this list is empty.
  const cast = npcImageCastCharacterIds(message)
  if (cast.length) return cast
  return message.senderCharacterId ? [message.senderCharacterId] : []
}

export function allImageCastHaveReferencePhotos(
  message: SentPhoto,
  hasPhoto: (characterId: string) => boolean,
): boolean {
  const people = imagePeopleOf(message)
  // On an empty list every gives true, so without the length check a photo with nobody known would
  // pass.
  return people.length > 0 && people.every(hasPhoto)
}

/** What stands in the place of a photo that could not be taken. */
export function npcImageActionPanel(message: Photo, hasReferencePhotos: boolean): NpcImageActionPanel | null {
  const failure = npcImageFailureText(message)
  if (failure) return { hint: failure, button: '重试', kind: 'retry' }
  const blocked = npcImageBlockedInfo(message)
  if (!blocked) return null
  const { hint, canUpload, opensCast } = blocked
  // Comes before the check for pictures: when uploading is no help, as with 'multi_reference',
  // there is no button even if all pictures exist.
  if (!canUpload) return { hint, button: '', kind: 'none' }
  // Once the pictures are there, the cast's hint is dropped, while the hint for
  // 'missing_character' stays beside the button.
  if (hasReferencePhotos) return { hint: opensCast ? '' : hint, button: '重新发送', kind: 'retry' }
  return { hint, button: '上传照片', kind: opensCast ? 'cast' : 'upload' }
}

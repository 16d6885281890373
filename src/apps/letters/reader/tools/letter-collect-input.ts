/*
 * Turns a letter into the input for a notebook entry. Salutation, body and signature are joined by
 * blank lines, and a translation is composed the same way. Photo, translation and related
 * character are left out as whole keys when they are missing.
 */
import type { CollectIngestInput } from '@/apps/collect/data/ingest-input'
import type { Letter } from '../../data/letter-records'
import { letterSalutationLine, letterSignatureName } from '../../kit/letter-words'

/** The letter as an entry of the notebook; null while its text may not be read. */
export function letterCollectInput(letter: Letter): CollectIngestInput | null {
  const { locked, sealed, readable, paperBody, translatedBody, photo, direction } = letter
  // An explicit readable decides over the seal; without one, an unsealed letter counts as
  // readable. A body of mere spaces is refused too.
  if (locked || !(readable ?? !sealed) || !paperBody?.trim()) return null
  const compose = (text: string): string =>
    [letterSalutationLine(letter), text, letterSignatureName(letter)].filter(Boolean).join('\n\n')
  const { peerCharacterId, selfAddressed } = letter
  const name = (direction === 'mask_to_npc' ? letter.recipientName : letter.senderName)?.trim()
  return {
    sourceAppId: 'corvaneletter',
    sourceKind: 'letter',
    sourceRef: letter.letterPublicId,
    title: '手写信',
    bodyText: compose(paperBody),
    occurredAt: letter.createdAt,
    ...(photo && { media: [{ kind: 'image', objectKey: photo.objectKey }] }),
    ...(translatedBody?.trim() && { zhTranslation: compose(translatedBody) }),
    ...(!selfAddressed &&
      peerCharacterId &&
      name && { relatedCharacterId: peerCharacterId, relatedCharacterName: name }),
  }
}

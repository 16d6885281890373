/*
 * Hands pictures to the viewer page and decides what may be done with each. Openers pass partial
 * slides through navigation; `normalizePreviewSlides` turns whatever arrives into full ones, on
 * which the collecting and capability functions rely. Saving depends on the picture's address,
 * collecting on an object key that belongs to the user.
 */
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { COLLECT_IMAGE_UNAVAILABLE_TEXT } from '@/apps/collect/data/collect-texts'
import { apiOrigin } from '@/platform/api-origin'
import { isTrustedPictureUrl } from '@/platform/picture-address'
import { trimmedText } from '@/platform/read-values'
import type { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { refused, relatedCharacterRef, toIsoTimestamp } from '@/ui/collect/collect-rules'
import { ownedObjectKey } from '@/ui/collect/object-keys'
import type { TrayImage } from '@/ui/media/image-tray'
import { FRIENDCIRCLE_APP_ID } from '../data/friendcircle-api'

export interface FriendCirclePreviewSlide {
  id: string
  src: string
  objectKey: string
  /** Made by an AI. */
  generated: boolean
  characterId: string
  characterName: string
  occurredAt: string
  collectable: boolean
  /** Why it can't be saved. */
  saveBlockedText: string
}

export type GivenSlide = Partial<FriendCirclePreviewSlide>

interface OpenPreviewOptions {
  slides: readonly GivenSlide[]
  alt?: string
  initialIndex?: number
}

/**
 * A relative address is resolved against the API origin before it is checked. One that `URL` can't
 * parse throws and counts as failing.
 */
function isSecure(src: string): boolean {
  try {
    return isTrustedPictureUrl(new URL(src, apiOrigin()).href)
  } catch {
    return false
  }
}

export function openFriendCircleImagePreview(
  { navigate }: Pick<ReturnType<typeof useShellNavigation>, 'navigate'>,
  { slides, alt = '', initialIndex = 0 }: OpenPreviewOptions,
): void {
  // Slides without an address are dropped, and with none left the viewer isn't opened at all.
  const shown = slides.filter(({ src }) => trimmedText(src))
  if (!shown.length) return
  navigate(FRIENDCIRCLE_APP_ID, 'ImagePreview', { slides: shown, alt, initialIndex }, { transition: 'none' })
}

export function normalizePreviewSlides(given: unknown): FriendCirclePreviewSlide[] {
  if (!Array.isArray(given)) return []
  // The index counts dropped entries too. It goes into the fallback id, so the same picture given
  // twice still gets two ids, such as `0:a.png` and `1:a.png`.
  return given.flatMap((slide: GivenSlide | null, index) => {
    const src = trimmedText(slide?.src)
    if (!slide || !src) return []
    // The two flags have opposite defaults: `generated` needs a literal true, while `collectable`
    // holds unless it is literally false.
    return {
      id: trimmedText(slide.id) || `${index}:${src}`,
      src,
      objectKey: trimmedText(slide.objectKey),
      generated: slide.generated === true,
      characterId: trimmedText(slide.characterId),
      characterName: trimmedText(slide.characterName),
      occurredAt: trimmedText(slide.occurredAt),
      collectable: slide.collectable !== false,
      saveBlockedText: trimmedText(slide.saveBlockedText),
    }
  })
}

/**
 * With a count of 3, `'1.7'` gives 1, -2 gives 0 and 9 gives 2. Text that is no number, an
 * infinite value or an empty list gives 0.
 */
export function clampPreviewIndex(value: unknown, count: number): number {
  const index = Math.floor(Number(value))
  return Number.isFinite(index) && count > 0 ? Math.min(count - 1, Math.max(0, index)) : 0
}

/** The picture as an entry of the notebook. */
export function buildPreviewImageCollectInput(
  slide: FriendCirclePreviewSlide | null | undefined,
  { userId }: { userId: string },
): CollectInputResult {
  // The slide's own key is tried first, then its address. A missing slide or one that isn't
  // collectable ends in the same refusal as a key that isn't the user's.
  const objectKey =
    slide?.collectable && (ownedObjectKey(userId, slide.objectKey) || ownedObjectKey(userId, slide.src))
  if (!objectKey) return refused(COLLECT_IMAGE_UNAVAILABLE_TEXT)
  const occurredAt = toIsoTimestamp(slide.occurredAt)
  // The time is added only when it could be read; spreading an empty value adds no field.
  return {
    ok: true,
    input: {
      sourceAppId: FRIENDCIRCLE_APP_ID,
      sourceKind: 'image',
      sourceRef: objectKey,
      bodyText: '',
      media: [{ kind: 'image', objectKey }],
      ...(occurredAt && { occurredAt }),
      ...relatedCharacterRef(slide.characterId, slide.characterName),
    },
  }
}

/** What the viewer may offer for a slide. */
export function previewSlideCapabilities(slide: FriendCirclePreviewSlide | null, userId = '') {
  const canSave = !!slide && isSecure(slide.src)
  // Collecting is decided by building the entry and looking at `ok`, so the offer follows the same
  // rules as the entry itself. The reason for blocking is emptied once saving is possible.
  return {
    canCollect: buildPreviewImageCollectInput(slide, { userId }).ok,
    generated: slide?.generated ?? false,
    canWatermark: slide?.generated ?? false,
    canSwitchLens: slide?.generated === true && slide.characterId !== '',
    canSave,
    saveBlockedText: canSave ? '' : (slide?.saveBlockedText ?? ''),
  }
}

type LocalImage = Pick<TrayImage, 'id' | 'objectUrl' | 'error'> & { uploaded: { url: string } | null }

/** The pictures of a post that is still being written. */
export function localImagePreviewSlides(images: readonly LocalImage[]): GivenSlide[] {
  return images.flatMap(({ id, uploaded, objectUrl, error }) => {
    const canSave = !!uploaded && isSecure(uploaded.url)
    // Until there is an uploaded address that passes the check, the local object URL is shown, so
    // the picture can be viewed during the upload.
    const src = canSave ? uploaded.url : objectUrl.trim()
    if (!src || !id.trim()) return []
    // A recorded error means that the upload broke off; without one it is described as still
    // running.
    const saveBlockedText = canSave ? '' : error ? '图片没有上传完' : '图片还在上传'
    return { id, src, collectable: false, saveBlockedText }
  })
}

/*
 * Builds the button for one pose, with a picture above its name if there is one. While the
 * thumbnail module isn't loaded, or when it has no address for the id, the card carries the name
 * alone. The module is imported here as a type only, so this code doesn't load it.
 */
import type { ActionDefinition } from '@/pose/engine/actions/action-types'
import { createButton, createPart } from '../elements'
import type * as PoseThumbs from './pose-thumbs'

/** Loaded when poses are first looked at. */
export type Thumbs = typeof PoseThumbs | null

function createThumb(
  id: string,
  { poseThumbUrl, poseThumbFallbackUrl }: NonNullable<Thumbs>,
): HTMLImageElement | null {
  const url = poseThumbUrl(id)
  if (!url) return null
  const thumb = new Image()
  thumb.className = 'pose-card-thumb'
  thumb.alt = ''
  thumb.loading = 'lazy'
  thumb.decoding = 'async'
  thumb.draggable = false
  const fallback = poseThumbFallbackUrl(id)
  const useFallback = () => {
    // When the first address already was the fallback, trying it again would only fail again.
    if (fallback && fallback !== url) thumb.src = fallback
  }
  // Listening once keeps a fallback that fails as well from setting its own address over and over.
  thumb.addEventListener('error', useFallback, { once: true })
  // Set last, so that lazy loading and the error listener are in place before the browser starts
  // to fetch.
  thumb.src = url
  return thumb
}

export function createPoseCard(
  { id }: ActionDefinition,
  { label, chip, thumbs }: { label: string; chip: string; thumbs: Thumbs },
  onPick: () => void,
): HTMLButtonElement {
  // The data attributes are what other code goes by: interactionId for ordering and marking, chip
  // for filtering.
  const card = createButton({ className: 'pose-card', label, data: { interactionId: id, chip } }, onPick)
  const thumb = thumbs && createThumb(id, thumbs)
  card.append(...(thumb ? [thumb] : []), createPart('pose-card-name', label))
  return card
}

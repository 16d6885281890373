/*
 * Builds one list row for a photo: a button with thumbnail and time, and, where deleting is
 * possible, a second button for that. A tap opens the photo, while a hold of half a second asks
 * about deleting it. Both gestures end in the same click event, so a flag set by the timer tells
 * them apart.
 */
import { createButton, createPart, setLabel } from '@/pose/composer/elements'
import { formatPhotoTime } from '@/pose/engine/history/format-photo-time'
import { displayText } from '@/platform/display/display-text'
import type { ShelfPhoto } from './photo-shelf'

const HOLD_MS = 500

interface ItemActions {
  onOpen(id: string): void
  /** Missing where photos can't be deleted. */
  onAskDelete?(id: string): void
}

/** One row of the record. */
export function createHistoryItem(photo: ShelfPhoto, { onOpen, onAskDelete }: ItemActions): HTMLLIElement {
  const row = document.createElement('li')
  let wasHeld = false
  // The click at the end of a hold belongs to the hold.
  const button = createButton({ className: 'photo-history-item', data: { id: photo.id } }, () => {
    if (!wasHeld) onOpen(photo.id)
  })
  button.append(createThumb(photo.thumbUrl), createTime(photo.createdAt))
  row.append(button)
  // Without deletion there is no hold either, so `wasHeld` stays false and every click opens.
  if (!onAskDelete) return row

  let hold = 0
  const letGo = () => clearTimeout(hold)
  button.addEventListener('pointerdown', () => {
    // Each press starts afresh. Let go after 300 ms, the timer is cleared and the click opens the
    // photo; after 700 ms the timer has fired at 500 and the click is ignored.
    wasHeld = false
    letGo()
    hold = window.setTimeout(() => {
      wasHeld = true
      onAskDelete(photo.id)
    }, HOLD_MS)
  })
  // A finger that slides off or starts a scroll must not end in the question.
  for (const end of ['pointerup', 'pointerleave', 'pointercancel']) button.addEventListener(end, letGo)
  const remove = { className: 'photo-history-delete', text: '×', label: '删除这张合照' }
  row.append(createButton(remove, () => onAskDelete(photo.id)))
  return row
}

function createThumb(url: string): HTMLElement {
  const thumb = new Image()
  thumb.loading = 'lazy'
  thumb.alt = displayText('合照缩略图')
  // Listening starts before `src` is set, so no failure can be missed.
  thumb.addEventListener('error', () => thumb.replaceWith(createFailure()))
  thumb.src = url
  return thumb
}

function createFailure(): HTMLElement {
  const mark = createPart('photo-history-thumb-failed')
  mark.setAttribute('role', 'img')
  setLabel(mark, '缩略图没有加载出来')
  mark.append(createPart('ph-bold ph-image'))
  return mark
}

function createTime(createdAt: ShelfPhoto['createdAt']): HTMLTimeElement {
  const time = document.createElement('time')
  const date = new Date(createdAt)
  // `toISOString` throws on an invalid date; an empty time element keeps the rest of the row
  // usable.
  if (Number.isNaN(date.getTime())) return time
  time.dateTime = date.toISOString()
  time.textContent = formatPhotoTime(date.getTime())
  return time
}

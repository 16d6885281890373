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
  const button = document.createElement('button')
  button.type = 'button'
  button.className = 'photo-history-item'
  button.dataset.id = photo.id
  button.append(createThumb(photo.thumbUrl), createTime(photo.createdAt))
  row.append(button)
  if (!onAskDelete) {
    button.addEventListener('click', () => onOpen(photo.id))
    return row
  }

  let hold = 0
  let wasHeld = false
  const letGo = () => clearTimeout(hold)
  button.addEventListener('pointerdown', () => {
    wasHeld = false
    letGo()
    hold = window.setTimeout(() => {
      wasHeld = true
      onAskDelete(photo.id)
    }, HOLD_MS)
  })
  for (const end of ['pointerup', 'pointerleave', 'pointercancel']) button.addEventListener(end, letGo)
  // The click at the end of a hold belongs to the hold.
  button.addEventListener('click', () => wasHeld || onOpen(photo.id))
  row.append(createDelete(() => onAskDelete(photo.id)))
  return row
}

function createThumb(url: string): HTMLElement {
  const thumb = new Image()
  thumb.loading = 'lazy'
  thumb.alt = displayText('合照缩略图')
  thumb.addEventListener('error', () => thumb.replaceWith(createFailure()))
  thumb.src = url
  return thumb
}

function createFailure(): HTMLElement {
  const mark = document.createElement('span')
  mark.className = 'photo-history-thumb-failed'
  mark.setAttribute('role', 'img')
  mark.setAttribute('aria-label', displayText('缩略图没有加载出来'))
  const icon = document.createElement('i')
  icon.className = 'ph-bold ph-image'
  mark.append(icon)
  return mark
}

function createTime(createdAt: ShelfPhoto['createdAt']): HTMLTimeElement {
  const time = document.createElement('time')
  const date = new Date(createdAt)
  if (Number.isNaN(date.getTime())) return time
  time.dateTime = date.toISOString()
  time.textContent = formatPhotoTime(date.getTime())
  return time
}

function createDelete(onClick: () => void): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.className = 'photo-history-delete'
  button.textContent = '×'
  button.setAttribute('aria-label', displayText('删除这张合照'))
  button.addEventListener('click', onClick)
  return button
}

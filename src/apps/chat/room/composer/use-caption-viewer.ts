/*
 * Keeps the state of the caption viewer in one reactive object and hands its fields out as
 * separate refs. Opening writes every field, so nothing of an earlier photo remains, and resetting
 * copies the closed values back.
 */
import { reactive, toRefs } from 'vue'

export interface CaptionedPhoto {
  body?: string
  /** Only words, without the heading of a photo. */
  plain?: boolean
  blockReason?: string
  senderCharacterId?: string | null
  messageId?: string
}

const CLOSED = {
  imageCaptionViewerOpen: false,
  imageCaptionViewerText: '',
  imageCaptionViewerPlain: false,
  imageCaptionViewerBlockReason: '',
  imageCaptionViewerCharacterId: '',
  imageCaptionViewerMessageId: '',
}

/** Reads out what a photo shows, for photos that are only described or can't be made. */
export function useCaptionViewer() {
  const viewer = reactive({ ...CLOSED })

  return {
    ...toRefs(viewer),
    onImageCaptionOpen(photo: string | CaptionedPhoto): void {
      const { body = '', plain, ...source } = typeof photo === 'string' ? { body: photo } : photo
      const isPlain = plain === true
      // Plain words drop the block reason, sender and message id even if the caller passed them;
      // the three fields then become ''.
      const { blockReason, senderCharacterId, messageId } = isPlain ? {} : (source as CaptionedPhoto)
      Object.assign(viewer, {
        imageCaptionViewerOpen: true,
        imageCaptionViewerText: body.trim() || '（无配文）',
        imageCaptionViewerPlain: isPlain,
        imageCaptionViewerBlockReason: blockReason ?? '',
        imageCaptionViewerCharacterId: senderCharacterId ?? '',
        imageCaptionViewerMessageId: messageId ?? '',
      })
    },
    // Writes into the existing object, since the refs handed out are tied to it and would miss a
    // replacement.
    resetCaptionViewer: () => void Object.assign(viewer, CLOSED),
  }
}

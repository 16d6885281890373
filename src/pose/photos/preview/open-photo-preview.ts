import { createApp } from 'vue'
import { installDisplayTextGlobal } from '@/platform/display/display-text'
import type { PhotoPreviewItem } from '@/ui/preview/use-photo-pager'
import PhotoPreviewDialog from './PhotoPreviewDialog.vue'

interface PhotoPreviewOptions {
  items: readonly PhotoPreviewItem[]
  currentId: string
  /** By the button, or by holding the photo. */
  onSave(id: string): void
  onClose(): void
}

/** Photos on the whole screen, for a page that isn't made of components. */
export function openPhotoPreview({ onClose, ...props }: PhotoPreviewOptions): { close(): void } {
  let isOpen = true
  const close = (): void => {
    if (!isOpen) return
    isOpen = false
    app.unmount()
    onClose()
  }
  const app = createApp(PhotoPreviewDialog, { ...props, onClose: close })
  installDisplayTextGlobal(app)
  app.mount(document.createElement('div'))
  return { close }
}

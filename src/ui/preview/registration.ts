import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

/** The full-screen image preview that every app may open. */
export const previewApp: AppRegistration = {
  appId: 'common',
  defaultPage: 'ImagePreview',
  pages: {
    ImagePreview: placeholderPage('图片预览'),
  },
}

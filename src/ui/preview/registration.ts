import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

/** The full-screen image preview that every app may open. */
export const previewApp = {
  appId: 'common',
  defaultPage: 'ImagePreview',
  pages: {
    ImagePreview: lazyPage(() => import('./ImagePreviewPage.vue')),
  },
} satisfies AppRegistration

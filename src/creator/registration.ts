import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { characterVoicePages } from '@/voice/registration'

/** Finding characters and creating them. */
export const marketplaceApp = {
  appId: 'tuijian',
  defaultPage: 'Layout',
  dockHomePages: ['Layout'],
  pages: {
    Layout: lazyPage(() => import('./marketplace/TuijianLayout.vue')),
    Detail: lazyPage(() => import('./marketplace/TuijianTemplateDetailPage.vue')),
    CreateManual: lazyPage(() => import('./manual/TuijianManualCreatePage.vue')),
    CreateAi: lazyPage(() => import('./ai-wizard/TuijianAiCreatePage.vue')),
    CreateWish: lazyPage(() => import('./wish/TuijianWishCreatePage.vue')),
    CreateWriter: lazyPage(() => import('./flow/TuijianWriterCreatePage.vue')),
    ...characterVoicePages,
  },
} satisfies AppRegistration

/** Shown by the characters' app. */
export const characterEditorPages = {
  ProfileEditor: lazyPage(() => import('./profile-editor/CharacterProfileEditorPage.vue')),
} satisfies AppPages

import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'

/** Shown by the chat app. */
export const couplePhotoPages = {
  Rudedir: lazyPage(() => import('./photos/RudedirPage.vue')),
} satisfies AppPages

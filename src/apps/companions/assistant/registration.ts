/*
 * Describes an app whose one page is imported on demand.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const assistantApp = {
  appId: 'zovadudureveviv',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./DeepseekLayout.vue')),
  },
} satisfies AppRegistration

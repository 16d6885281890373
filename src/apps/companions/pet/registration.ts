/*
 * Registers the pet's single page, whose component is imported lazily.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const petApp = {
  appId: 'corvanepet',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./CorvanepetLayout.vue')),
  },
} satisfies AppRegistration

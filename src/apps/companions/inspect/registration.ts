/*
 * Describes an app whose one page is imported on demand.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const inspectApp = {
  appId: 'zizeruzerozora',
  defaultPage: 'Home',
  pages: {
    Home: lazyPage(() => import('./ChagangHomePage.vue')),
  },
} satisfies AppRegistration

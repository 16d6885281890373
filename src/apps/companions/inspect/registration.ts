import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const inspectApp: AppRegistration = {
  appId: 'zizeruzerozora',
  defaultPage: 'Home',
  pages: {
    Home: lazyPage(() => import('./ChagangHomePage.vue')),
  },
}

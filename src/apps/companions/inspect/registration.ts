import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const inspectApp: AppRegistration = {
  appId: 'zizeruzerozora',
  defaultPage: 'Home',
  pages: {
    Home: placeholderPage('选择查岗好友'),
  },
}

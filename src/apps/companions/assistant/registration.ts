import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const assistantApp: AppRegistration = {
  appId: 'zovadudureveviv',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('助手'),
  },
}

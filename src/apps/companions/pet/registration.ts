import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const petApp: AppRegistration = {
  appId: 'corvanepet',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('桌宠'),
  },
}

import type { AppPages, AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const meetApp: AppRegistration = {
  appId: 'jianmian',
  defaultPage: 'Layout',
  pages: {
    Layout: placeholderPage('见面'),
  },
}

/** Shown by the theme app. */
export const meetBeautifyPages: AppPages = {
  JianmianBeautifySettings: placeholderPage('见面美化设置'),
  JianmianBubbleSettings: placeholderPage('气泡'),
  JianmianPageBeautifySettings: placeholderPage('页面'),
}

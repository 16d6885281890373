/*
 * Lists the lazily loaded pages of the app whose id is jianmian. The beautify pages are exported
 * separately from the app's own, so another app can take them in without registering this one.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

export const meetApp = {
  appId: 'jianmian',
  defaultPage: 'Layout',
  pages: {
    Layout: lazyPage(() => import('./JianmianLayout.vue')),
  },
} satisfies AppRegistration

/** Shown by the theme app. */
export const meetBeautifyPages = {
  JianmianBeautifySettings: lazyPage(() => import('./beautify/JianmianBeautifySettingsPage.vue')),
  JianmianBubbleSettings: lazyPage(() => import('./beautify/JianmianBubbleSettingsPage.vue')),
  JianmianPageBeautifySettings: lazyPage(() => import('./beautify/JianmianPageBeautifySettingsPage.vue')),
} satisfies AppPages

/*
 * Declares which appearance pages each app can open, as maps from page name to a lazily imported
 * component. A common set is spread into both the theme app and the settings pages, while the chat
 * app gets a single page. The imports sit inside arrow functions, so listing a page here does not
 * yet load its code.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * Kept in a constant because two maps use it: both then hold the same lazy page, not two wrappers
 * around one import.
 */
const wallpaperLibrary = lazyPage(() => import('./wallpapers/WallpaperLibraryPage.vue'))

/** Shown by the settings app and the theme app. */
const sharedPages = {
  ThemeLibrary: lazyPage(() => import('./themes/ThemeLibraryPage.vue')),
  ThemeEditor: lazyPage(() => import('./themes/ThemeEditorPage.vue')),
  WallpaperSettings: lazyPage(() => import('./wallpapers/WallpaperSurfaceSettingsPage.vue')),
  WallpaperLibrary: wallpaperLibrary,
  WechatBubbleAvatarSettings: lazyPage(() => import('./bubbles/WechatBubbleAvatarSettingsPage.vue')),
  WechatPageBeautifySettings: lazyPage(() => import('./chat-page/WechatPageBeautifySettingsPage.vue')),
} satisfies AppPages

/**
 * `defaultPage` names a key of `pages`, so the two change together. An entry written after the
 * spread would replace a shared page of the same name.
 */
export const themeApp = {
  appId: 'theme_center',
  defaultPage: 'Home',
  pages: {
    ...sharedPages,
    Home: lazyPage(() => import('./center/ThemeHomePage.vue')),
    WechatBeautifySettings: lazyPage(() => import('./center/WechatBeautifySettingsPage.vue')),
    BeautyImportExport: lazyPage(() => import('./packages/BeautyImportExportPage.vue')),
    BeautyExport: lazyPage(() => import('./packages/BeautyExportPage.vue')),
    BeautyImport: lazyPage(() => import('./packages/BeautyImportPage.vue')),
    BeautyPackagePreview: lazyPage(() => import('./packages/BeautyPackagePreviewPage.vue')),
    FontAndSizeSettings: lazyPage(() => import('./fonts/FontAndSizeSettingsPage.vue')),
  },
} satisfies AppRegistration

/** Shown by the settings app. */
export const appearanceSettingsPages = {
  ...sharedPages,
  HomeWidgetsSettings: lazyPage(() => import('./settings/HomeWidgetsSettingsPage.vue')),
  DockLayoutSettings: lazyPage(() => import('./settings/DockLayoutSettingsPage.vue')),
  DisplayModeSettings: lazyPage(() => import('./settings/DisplayModeSettingsPage.vue')),
  HapticsSettings: lazyPage(() => import('./settings/HapticsSettingsPage.vue')),
} satisfies AppPages

/** Shown by the chat app. */
export const chatWallpaperPages = {
  WallpaperLibrary: wallpaperLibrary,
} satisfies AppPages

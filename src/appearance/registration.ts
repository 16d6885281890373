import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

const wallpaperLibrary = lazyPage(() => import('./wallpapers/WallpaperLibraryPage.vue'))

/** Shown by the settings app and the theme app. */
const sharedPages: AppPages = {
  ThemeLibrary: lazyPage(() => import('./themes/ThemeLibraryPage.vue')),
  ThemeEditor: lazyPage(() => import('./themes/ThemeEditorPage.vue')),
  WallpaperSettings: lazyPage(() => import('./wallpapers/WallpaperSurfaceSettingsPage.vue')),
  WallpaperLibrary: wallpaperLibrary,
  WechatBubbleAvatarSettings: placeholderPage('气泡与头像'),
  WechatPageBeautifySettings: placeholderPage('聊天页面'),
}

export const themeApp: AppRegistration = {
  appId: 'theme_center',
  defaultPage: 'Home',
  pages: {
    ...sharedPages,
    Home: lazyPage(() => import('./center/ThemeHomePage.vue')),
    WechatBeautifySettings: placeholderPage('聊天美化设置'),
    BeautyImportExport: placeholderPage('美化包'),
    BeautyExport: placeholderPage('导出美化包'),
    BeautyImport: placeholderPage('导入美化包'),
    BeautyPackagePreview: placeholderPage('预览美化包'),
    FontAndSizeSettings: lazyPage(() => import('./fonts/FontAndSizeSettingsPage.vue')),
  },
}

/** Shown by the settings app. */
export const appearanceSettingsPages: AppPages = {
  ...sharedPages,
  HomeWidgetsSettings: lazyPage(() => import('./settings/HomeWidgetsSettingsPage.vue')),
  DockLayoutSettings: lazyPage(() => import('./settings/DockLayoutSettingsPage.vue')),
  DisplayModeSettings: lazyPage(() => import('./settings/DisplayModeSettingsPage.vue')),
  HapticsSettings: lazyPage(() => import('./settings/HapticsSettingsPage.vue')),
}

/** Shown by the chat app. */
export const chatWallpaperPages: AppPages = {
  WallpaperLibrary: wallpaperLibrary,
}

import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

const wallpaperLibrary = placeholderPage('壁纸')

/** Shown by the settings app and the theme app. */
const sharedPages: AppPages = {
  ThemeLibrary: placeholderPage('主题'),
  ThemeEditor: placeholderPage('编辑主题'),
  WallpaperSettings: placeholderPage('壁纸'),
  WallpaperLibrary: wallpaperLibrary,
  WechatBubbleAvatarSettings: placeholderPage('气泡与头像'),
  WechatPageBeautifySettings: placeholderPage('聊天页面'),
}

export const themeApp: AppRegistration = {
  appId: 'theme_center',
  defaultPage: 'Home',
  pages: {
    ...sharedPages,
    Home: placeholderPage('美化'),
    WechatBeautifySettings: placeholderPage('聊天美化设置'),
    BeautyImportExport: placeholderPage('美化包'),
    BeautyExport: placeholderPage('导出美化包'),
    BeautyImport: placeholderPage('导入美化包'),
    BeautyPackagePreview: placeholderPage('预览美化包'),
    FontAndSizeSettings: placeholderPage('字体与字号'),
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

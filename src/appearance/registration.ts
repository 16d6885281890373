import type { AppPages, AppRegistration } from '@/shell/navigation/app-registry'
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
  HomeWidgetsSettings: placeholderPage('桌面小组件'),
  DockLayoutSettings: placeholderPage('桌面 Dock'),
  DisplayModeSettings: placeholderPage('显示模式'),
  HapticsSettings: placeholderPage('操作震动'),
}

/** Shown by the chat app. */
export const chatWallpaperPages: AppPages = {
  WallpaperLibrary: wallpaperLibrary,
}

import type { AppPages, AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const friendCircleApp: AppRegistration = {
  appId: 'vidavodidoraredezid',
  defaultPage: 'Home',
  dockHomePages: ['Home'],
  pages: {
    Home: placeholderPage('朋友圈'),
    Compose: placeholderPage('编辑朋友圈'),
    Visibility: placeholderPage('谁可以看'),
    VisibilityFriends: placeholderPage('谁可以看'),
    AutoPostVisibility: placeholderPage('朋友圈可见范围'),
    PhotoSettings: placeholderPage('朋友圈照片设置'),
    ImagePreview: placeholderPage('图片预览'),
  },
}

/** Shown by the theme app. */
export const friendCircleBeautifyPages: AppPages = {
  FriendcirclePageBeautifySettings: placeholderPage('朋友圈美化'),
}

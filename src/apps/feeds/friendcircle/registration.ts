import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const friendCircleApp: AppRegistration = {
  appId: 'vidavodidoraredezid',
  defaultPage: 'Home',
  dockHomePages: ['Home'],
  pages: {
    Home: lazyPage(() => import('./feed/FriendCircleHomePage.vue')),
    Compose: lazyPage(() => import('./posting/FriendCircleComposePage.vue')),
    Visibility: lazyPage(() => import('./posting/FriendCircleVisibilityPage.vue')),
    VisibilityFriends: lazyPage(() => import('./posting/FriendCircleVisibilityFriendsPage.vue')),
    AutoPostVisibility: placeholderPage('朋友圈可见范围'),
    PhotoSettings: placeholderPage('朋友圈照片设置'),
    ImagePreview: lazyPage(() => import('./preview/FriendCircleImagePreviewPage.vue')),
  },
}

/** Shown by the theme app. */
export const friendCircleBeautifyPages: AppPages = {
  FriendcirclePageBeautifySettings: lazyPage(() => import('./look/FriendcirclePageBeautifySettingsPage.vue')),
}

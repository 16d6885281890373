/*
 * Describes the app's pages to the shell. Each page is given as a function around a dynamic
 * import, so its code can be loaded apart from this table.
 */
import { lazyPage, type AppPages, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * `satisfies` checks the shape but keeps the literal page names. `ImagePreview` is also the name
 * that `openFriendCircleImagePreview` navigates to, so both have to change together.
 */
export const friendCircleApp = {
  appId: 'vidavodidoraredezid',
  defaultPage: 'Home',
  dockHomePages: ['Home'],
  pages: {
    Home: lazyPage(() => import('./feed/FriendCircleHomePage.vue')),
    Compose: lazyPage(() => import('./posting/FriendCircleComposePage.vue')),
    Visibility: lazyPage(() => import('./posting/FriendCircleVisibilityPage.vue')),
    VisibilityFriends: lazyPage(() => import('./posting/FriendCircleVisibilityFriendsPage.vue')),
    AutoPostVisibility: lazyPage(() => import('./character-settings/FriendCircleAutoPostVisibilityPage.vue')),
    PhotoSettings: lazyPage(() => import('./character-settings/FriendCirclePhotoSettingsPage.vue')),
    ImagePreview: lazyPage(() => import('./preview/FriendCircleImagePreviewPage.vue')),
  },
} satisfies AppRegistration

/** Shown by the theme app. */
export const friendCircleBeautifyPages = {
  FriendcirclePageBeautifySettings: lazyPage(() => import('./look/FriendcirclePageBeautifySettingsPage.vue')),
} satisfies AppPages

/*
 * Describes the app to the shell: its id, its default page and a loader for each page.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * Each import sits in a function, so loading this module doesn't load the pages. With satisfies
 * the object is checked while its type keeps the exact page names, among them the two that
 * x-navigation.ts opens.
 */
export const xApp = {
  appId: 'veridezi',
  defaultPage: 'Shell',
  pages: {
    Shell: lazyPage(() => import('./XShell.vue')),
    Layout: lazyPage(() => import('./feed/XLayout.vue')),
    BloggerProfile: lazyPage(() => import('./profile/XBloggerPage.vue')),
    MyProfile: lazyPage(() => import('./profile/XMePage.vue')),
    Search: lazyPage(() => import('./search/XSearchPage.vue')),
    TrendingDetail: lazyPage(() => import('./search/XTrendingDetailPage.vue')),
    PostDetail: lazyPage(() => import('./post/XPostDetailPage.vue')),
    PostCompose: lazyPage(() => import('./post/XPostComposePage.vue')),
    EditProfile: lazyPage(() => import('./profile/XEditProfilePage.vue')),
    DmConversation: lazyPage(() => import('./dm/XDmConversationPage.vue')),
  },
} satisfies AppRegistration

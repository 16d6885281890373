/*
 * Tells the shell which pages the app has and which one it starts with. Each page is imported
 * through a function, so its code can be loaded when it is needed. The keys are the names used for
 * navigating: progress-open.ts goes to 'OrderDetail', so renaming one means changing its callers.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

export const tarvoApp = {
  appId: 'tarvo',
  defaultPage: 'Shell',
  pages: {
    Shell: lazyPage(() => import('./home/TarvoShell.vue')),
    Street: lazyPage(() => import('./street/TarvoStreetPage.vue')),
    Shop: lazyPage(() => import('./shop/TarvoShopPage.vue')),
    Sku: lazyPage(() => import('./sku/TarvoSkuPage.vue')),
    Search: lazyPage(() => import('./search/TarvoSearchPage.vue')),
    OrderList: lazyPage(() => import('./orders/TarvoOrderListPage.vue')),
    OrderDetail: lazyPage(() => import('./orders/TarvoOrderDetailPage.vue')),
    Thread: lazyPage(() => import('./thread/TarvoThreadPage.vue')),
    ReviewCompose: lazyPage(() => import('./reviews/TarvoReviewComposePage.vue')),
    WishSending: lazyPage(() => import('./wishes/TarvoWishSendingPage.vue')),
    WishList: lazyPage(() => import('./wishes/TarvoWishListPage.vue')),
  },
} satisfies AppRegistration

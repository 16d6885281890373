import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const tarvoApp: AppRegistration = {
  appId: 'tarvo',
  defaultPage: 'Shell',
  pages: {
    Shell: lazyPage(() => import('./home/TarvoShell.vue')),
    Street: placeholderPage('美食街'),
    Shop: lazyPage(() => import('./shop/TarvoShopPage.vue')),
    Sku: lazyPage(() => import('./sku/TarvoSkuPage.vue')),
    Search: lazyPage(() => import('./search/TarvoSearchPage.vue')),
    OrderList: lazyPage(() => import('./orders/TarvoOrderListPage.vue')),
    OrderDetail: lazyPage(() => import('./orders/TarvoOrderDetailPage.vue')),
    Thread: placeholderPage('骑手'),
    ReviewCompose: placeholderPage('评价订单'),
    WishSending: lazyPage(() => import('./wishes/TarvoWishSendingPage.vue')),
    WishList: lazyPage(() => import('./wishes/TarvoWishListPage.vue')),
  },
}

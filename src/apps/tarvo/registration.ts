import type { AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const tarvoApp: AppRegistration = {
  appId: 'tarvo',
  defaultPage: 'Shell',
  pages: {
    Shell: placeholderPage('外卖'),
    Street: placeholderPage('美食街'),
    Shop: placeholderPage('店铺'),
    Sku: placeholderPage('商品'),
    Search: placeholderPage('搜索'),
    OrderList: placeholderPage('我的订单'),
    OrderDetail: placeholderPage('订单进度'),
    Thread: placeholderPage('骑手'),
    ReviewCompose: placeholderPage('评价订单'),
    WishSending: placeholderPage('许愿'),
    WishList: placeholderPage('我的心愿'),
  },
}

import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'
import { BatteryStoreRouteBoundary } from './battery-store-route-boundary'

/** Shown by the settings app. */
export const storePages: AppPages = {
  BatteryStore: BatteryStoreRouteBoundary(placeholderPage('小电池商城').loader),
  BatteryStoreCheckout: BatteryStoreRouteBoundary(placeholderPage('确认订单').loader),
  BatteryStoreOrderDetail: BatteryStoreRouteBoundary(placeholderPage('订单详情').loader),
  BatteryStoreLedger: BatteryStoreRouteBoundary(placeholderPage('电池流水').loader),
  BatteryStorePriceDescription: BatteryStoreRouteBoundary(placeholderPage('价格说明').loader),
  BatteryStoreAndroidPayGuide: BatteryStoreRouteBoundary(placeholderPage('支付指引').loader),
  BatteryStoreWechatH5MockPay: BatteryStoreRouteBoundary(placeholderPage('微信支付').loader),
  MarketingActivities: placeholderPage('领券中心'),
  AppleOfferCodeCouponDetail: placeholderPage('Apple 优惠券'),
  MyCoupons: placeholderPage('优惠券'),
  CouponDetail: placeholderPage('优惠券详情'),
  InviteRewards: placeholderPage('邀请奖励'),
  InviteRewardRecords: placeholderPage('邀请记录'),
  PostLinkRewards: placeholderPage('发帖奖励'),
  PostRewardHistory: placeholderPage('历史活动'),
  PostRewardHistoryDetail: placeholderPage('历史活动'),
  PostRewardSubmissionRecords: placeholderPage('发帖奖励记录'),
  OfficialCodeReward: placeholderPage('任务奖励'),
  TaskPostDetail: placeholderPage('发帖任务'),
  DailyLoginReward: lazyPage(() => import('./daily-charging/DailyLoginRewardPage.vue')),
  PartnerProgram: placeholderPage('Velmora合伙人计划'),
}

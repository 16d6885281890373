import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'
import { BatteryStoreRouteBoundary } from './battery-store-route-boundary'

/** Shown by the settings app. */
export const storePages = {
  BatteryStore: BatteryStoreRouteBoundary(() => import('./shop/BatteryStorePageBoundary.vue')),
  BatteryStoreCheckout: BatteryStoreRouteBoundary(() => import('./checkout/BatteryStoreCheckoutPage.vue')),
  BatteryStoreOrderDetail: BatteryStoreRouteBoundary(
    () => import('./checkout/BatteryStoreOrderDetailPage.vue'),
  ),
  BatteryStoreLedger: BatteryStoreRouteBoundary(() => import('./ledger/BatteryStoreLedgerPage.vue')),
  BatteryStorePriceDescription: BatteryStoreRouteBoundary(
    () => import('./about/BatteryStorePriceDescriptionPage.vue'),
  ),
  BatteryStoreAndroidPayGuide: BatteryStoreRouteBoundary(
    () => import('./checkout/BatteryStoreAndroidPayGuidePage.vue'),
  ),
  BatteryStoreWechatH5MockPay: BatteryStoreRouteBoundary(
    () => import('./checkout/BatteryStoreWechatH5MockPayPage.vue'),
  ),
  MarketingActivities: lazyPage(() => import('./coupons/MarketingActivitiesPage.vue')),
  AppleOfferCodeCouponDetail: lazyPage(() => import('./coupons/AppleOfferCodeCouponDetailPage.vue')),
  MyCoupons: lazyPage(() => import('./coupons/MyCouponsPage.vue')),
  CouponDetail: lazyPage(() => import('./coupons/CouponDetailPage.vue')),
  InviteRewards: lazyPage(() => import('./invites/InviteRewardsPage.vue')),
  InviteRewardRecords: lazyPage(() => import('./invites/InviteRewardRecordsPage.vue')),
  PostLinkRewards: lazyPage(() => import('./tasks/PostLinkRewardsPage.vue')),
  PostRewardHistory: lazyPage(() => import('./tasks/PostRewardHistoryPage.vue')),
  PostRewardHistoryDetail: lazyPage(() => import('./tasks/PostRewardHistoryDetailPage.vue')),
  PostRewardSubmissionRecords: lazyPage(() => import('./tasks/PostRewardSubmissionRecordsPage.vue')),
  OfficialCodeReward: lazyPage(() => import('./tasks/OfficialCodeRewardPage.vue')),
  TaskPostDetail: lazyPage(() => import('./tasks/TaskPostDetailPage.vue')),
  DailyLoginReward: lazyPage(() => import('./daily-charging/DailyLoginRewardPage.vue')),
  PartnerProgram: lazyPage(() => import('./partner/PartnerProgramPage.vue')),
} satisfies AppPages

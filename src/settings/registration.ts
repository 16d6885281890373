import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

export const settingsApp: AppRegistration = {
  appId: 'settings',
  defaultPage: 'SettingsHome',
  dockHomePages: ['SettingsHome'],
  pages: {
    SettingsHome: lazyPage(() => import('./home/SettingsHomePage.vue')),
    PageAutoActionSettings: placeholderPage('自动生成查岗内容'),
    AutoTriggerPrefs: placeholderPage('允许主动行为'),
    ProactiveMessageQuietHours: placeholderPage('勿扰时间'),
    ModelSwitch: placeholderPage('切换模型'),
    PushNotifications: placeholderPage('通知与推送'),
    PushNotificationRingtone: placeholderPage('提示音铃声'),
    Feedback: lazyPage(() => import('./feedback/FeedbackPage.vue')),
    ContentReport: lazyPage(() => import('./report/ContentReportPage.vue')),
    UpdateNotes: placeholderPage('关于Velmora'),
    LocalOptions: placeholderPage('兼容设置'),
    LegalAndAgreements: lazyPage(() => import('./legal/LegalAndAgreementsPage.vue')),
    LegalDocument: lazyPage(() => import('./legal/LegalDocumentPage.vue')),
    AlgorithmInfo: lazyPage(() => import('./legal/AlgorithmInfoPage.vue')),
    ComplianceInventory: lazyPage(() => import('./legal/ComplianceInventoryPage.vue')),
  },
}

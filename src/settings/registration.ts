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
    ModelSwitch: lazyPage(() => import('./model/ModelSwitchPage.vue')),
    PushNotifications: lazyPage(() => import('./push/PushNotificationsPage.vue')),
    PushNotificationRingtone: lazyPage(() => import('./push/PushNotificationRingtonePage.vue')),
    Feedback: lazyPage(() => import('./feedback/FeedbackPage.vue')),
    ContentReport: lazyPage(() => import('./report/ContentReportPage.vue')),
    UpdateNotes: lazyPage(() => import('./about/UpdateNotesPage.vue')),
    LocalOptions: lazyPage(() => import('./compat/LocalOptionsPage.vue')),
    LegalAndAgreements: lazyPage(() => import('./legal/LegalAndAgreementsPage.vue')),
    LegalDocument: lazyPage(() => import('./legal/LegalDocumentPage.vue')),
    AlgorithmInfo: lazyPage(() => import('./legal/AlgorithmInfoPage.vue')),
    ComplianceInventory: lazyPage(() => import('./legal/ComplianceInventoryPage.vue')),
  },
}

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
    Feedback: placeholderPage('反馈'),
    ContentReport: placeholderPage('举报'),
    UpdateNotes: placeholderPage('关于Velmora'),
    LocalOptions: placeholderPage('兼容设置'),
    LegalAndAgreements: placeholderPage('法律与协议'),
    LegalDocument: lazyPage(() => import('./legal/LegalDocumentPage.vue')),
    AlgorithmInfo: placeholderPage('算法信息'),
    ComplianceInventory: placeholderPage('个人信息收集清单'),
  },
}

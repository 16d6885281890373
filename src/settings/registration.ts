/*
 * Describes the settings app to the shell: its id, the page to open when only the app is named,
 * and a table from page names to pages. Each page sits behind a dynamic import in `lazyPage`, so
 * its code is fetched when its loader runs, not along with this table.
 */
import { lazyPage, type AppRegistration } from '@/shell/navigation/app-registry'

/**
 * A page is looked up by its key in `pages`, so `defaultPage` and the names in `dockHomePages`
 * must match such keys. They are typed as plain strings, and the compiler doesn't notice a name
 * that has no page.
 */
export const settingsApp = {
  appId: 'settings',
  defaultPage: 'SettingsHome',
  dockHomePages: ['SettingsHome'],
  pages: {
    SettingsHome: lazyPage(() => import('./home/SettingsHomePage.vue')),
    PageAutoActionSettings: lazyPage(() => import('./proactive/PageAutoActionSettingsPage.vue')),
    AutoTriggerPrefs: lazyPage(() => import('./proactive/AutoTriggerPrefsPage.vue')),
    ProactiveMessageQuietHours: lazyPage(() => import('./proactive/ProactiveMessageQuietHoursPage.vue')),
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
} satisfies AppRegistration

import { lazyPage, type AppPages } from '@/shell/navigation/app-registry'

/** Shown by the settings app. */
export const accountSettingsPages = {
  AccountManagement: lazyPage(() => import('./manage/AccountManagementPage.vue')),
  YouthModeSettings: lazyPage(() => import('./youth/YouthModeSettingsPage.vue')),
  RealNameVerification: lazyPage(() => import('./manage/RealNameVerificationPage.vue')),
  EmergencyContact: lazyPage(() => import('./safety/EmergencyContactPage.vue')),
  EmergencyContactEdit: lazyPage(() => import('./safety/EmergencyContactEditPage.vue')),
} satisfies AppPages

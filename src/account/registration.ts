import type { AppPages } from '@/shell/navigation/app-registry'
import { placeholderPage } from '@/shell/navigation/placeholder-page'

/** Shown by the settings app. */
export const accountSettingsPages: AppPages = {
  AccountManagement: placeholderPage('账号'),
  YouthModeSettings: placeholderPage('未成年人模式'),
  RealNameVerification: placeholderPage('实名认证'),
  EmergencyContact: placeholderPage('紧急联系人'),
  EmergencyContactEdit: placeholderPage('修改紧急联系人'),
}

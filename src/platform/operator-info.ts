import { operatorSettings } from './operator-settings'

const operator = operatorSettings(import.meta.env)

/** Who runs this deployment. All but the product's names are settings of the build. */
export const BRAND_NAME = 'Velmora'
export const BRAND_SHORT_NAME = 'Velmora'
export const BRAND_STORE_NAME = 'VelmoraAI'
export const BRAND_YEAR = '2026'
export const BRAND_COMPANY_NAME = operator.companyName
export const BRAND_CREDIT_CODE = operator.creditCode
export const BRAND_ICP_FILING_NUMBER = operator.icpFilingNumber
export const BRAND_WEBSITE_URL = operator.websiteUrl
export const BRAND_WEBSITE_HOST = new URL(BRAND_WEBSITE_URL).host
export const BRAND_CONTACT_EMAIL = operator.contactEmail
export const BRAND_PRIVACY_EMAIL = operator.privacyEmail
export const BRAND_ALGORITHM_FILING_NUMBERS = operator.algorithmFilingNumbers.split(',')
export const BRAND_ANDROID_APPLICATION_ID = operator.androidApplicationId

/** The app's page in the store of mainland China. */
export function appStoreWebUrl(): string {
  return `https://${operator.appStoreHost}/cn/app/id${operator.appStoreId}`
}

/** Opens the store's own app. */
export function appStoreAppUrl(): string {
  return `itms-apps://${operator.appStoreHost}/app/id${operator.appStoreId}`
}

export function brandIconUrl(): string {
  return absoluteAssetPath('brand-icon.png')
}

export function absoluteAssetPath(path: string): string {
  const trimmed = path.trim()
  if (!trimmed || /^https?:\/\//i.test(trimmed)) return trimmed
  return `/${trimmed.replace(/^\/+/, '')}`
}

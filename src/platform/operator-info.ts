/** Who runs this deployment. All but the product's name are settings of the build. */
export const BRAND_NAME = 'Velmora'
export const BRAND_SHORT_NAME = 'Velmora'
export const BRAND_YEAR = '2026'
export const BRAND_COMPANY_NAME = setting(import.meta.env.VITE_OPERATOR_NAME, '示例科技有限公司')
export const BRAND_ICP_FILING_NUMBER = setting(import.meta.env.VITE_ICP_FILING_NUMBER, '示例ICP备00000000号')
export const BRAND_WEBSITE_URL = setting(import.meta.env.VITE_WEBSITE_URL, 'https://www.example.com')
export const BRAND_WEBSITE_HOST = new URL(BRAND_WEBSITE_URL).host

const APP_STORE_ID = setting(import.meta.env.VITE_APP_STORE_ID, '0000000000')
const APP_STORE_HOST = setting(import.meta.env.VITE_APP_STORE_HOST, 'apps.example.com')

/** The app's page in the store of mainland China. */
export function appStoreWebUrl(): string {
  return `https://${APP_STORE_HOST}/cn/app/id${APP_STORE_ID}`
}

/** Opens the store's own app. */
export function appStoreAppUrl(): string {
  return `itms-apps://${APP_STORE_HOST}/app/id${APP_STORE_ID}`
}

export function brandIconUrl(): string {
  return absoluteAssetPath('brand-icon.png')
}

export function absoluteAssetPath(path: string): string {
  const trimmed = path.trim()
  if (!trimmed || /^https?:\/\//i.test(trimmed)) return trimmed
  return `/${trimmed.replace(/^\/+/, '')}`
}

function setting(value: unknown, otherwise: string): string {
  return typeof value === 'string' && value ? value : otherwise
}

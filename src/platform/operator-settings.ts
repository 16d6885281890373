type Environment = Readonly<Record<string, unknown>>

/** What a deployment says about itself, from its build settings; the app and the pages beside it read it alike. */
export function operatorSettings(env: Environment) {
  const setting = (name: string, otherwise: string): string => {
    const value = env[name]
    return typeof value === 'string' && value ? value : otherwise
  }
  return {
    companyName: setting('VITE_OPERATOR_NAME', '示例科技有限公司'),
    creditCode: setting('VITE_OPERATOR_CREDIT_CODE', '000000000000000000'),
    icpFilingNumber: setting('VITE_ICP_FILING_NUMBER', '示例ICP备00000000号'),
    websiteUrl: setting('VITE_WEBSITE_URL', 'https://www.example.com'),
    contactEmail: setting('VITE_CONTACT_EMAIL', 'support@example.com'),
    privacyEmail: setting('VITE_PRIVACY_EMAIL', 'privacy@example.com'),
    androidApplicationId: setting('VITE_ANDROID_APPLICATION_ID', 'com.example.velmora'),
    appStoreId: setting('VITE_APP_STORE_ID', '0000000000'),
    /** Four, in the order in which the app names the algorithms, with commas between. */
    algorithmFilingNumbers: setting(
      'VITE_ALGORITHM_FILING_NUMBERS',
      [1, 2, 3, 4].map((n) => `示例网信算备00000000000${n}号`).join(),
    ),
    appStoreHost: setting('VITE_APP_STORE_HOST', 'apps.example.com'),
  }
}

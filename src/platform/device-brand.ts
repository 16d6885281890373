import type { DevicePlatform } from './bridge'

/** The first match names the brand: phones of one maker often carry another's name as well. */
const ANDROID_BRANDS: readonly [RegExp, string][] = [
  [/\b(huawei|harmonyos)\b/, 'huawei'],
  [/\bhonor\b/, 'honor'],
  [/\b(vivo|iqoo)\b/, 'vivo'],
  [/\b(oppo|realme)\b/, 'oppo'],
  [/\boneplus\b/, 'oneplus'],
  [/\b(xiaomi|redmi|miui)\b/, 'xiaomi'],
  [/\b(meizu|mblu)\b/, 'meizu'],
  [/\b(samsung|sm-[a-z0-9]+)\b/, 'samsung'],
]

export function deviceBrandFromUserAgent(userAgent: string, platform: DevicePlatform): string {
  if (platform === 'ios') return 'apple'
  if (platform !== 'android') return 'unknown'
  const text = userAgent.toLowerCase()
  return ANDROID_BRANDS.find(([pattern]) => pattern.test(text))?.[1] ?? 'unknown'
}

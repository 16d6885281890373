import { brandIconUrl } from '@/platform/operator-info'

/** For money that came from the app itself. */
export function walletBrandAvatarUrl(source: string): string | null {
  return source === 'velmora' ? brandIconUrl() : null
}

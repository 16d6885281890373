import moon from './midautumn-moon.svg?inline'
import phoneAvatar from './velmora-phone-avatar.webp'

const FX_ASSETS = new Map([
  ['fx/midautumn-moon.svg', moon],
  ['fx/velmora-phone-avatar.webp', phoneAvatar],
])

/** The picture that the server names for an effect; '' for one that this version doesn't have. */
export function resolveFxAssetUrl(value: unknown): string {
  const name = typeof value === 'string' ? value.trim() : ''
  if (/^https?:\/\//i.test(name)) return name
  return FX_ASSETS.get(name.replace(/^\/+/, '')) ?? ''
}

import { patchShellProfile, useShell } from '@/core/root/shell-profile'
import { FRIENDCIRCLE_APP_ID } from '../data/friendcircle-api'

type Dictionary = Record<string, unknown>

/** The cover and the signature of one feed, kept with the persona's home screen. */
export interface FeedSurface {
  coverImageObjectKey?: unknown
  coverImageUrl?: unknown
  signature?: unknown
  signatureAlign?: unknown
  signatureHidden?: unknown
}

export type SignatureAlign = 'left' | 'center' | 'right'

export interface FriendCircleSignature {
  mode: 'default' | 'hidden' | 'custom'
  text: string
  align: SignatureAlign
  displayText: string
}

export const SIGNATURE_ALIGNS: Readonly<Record<SignatureAlign, string>> = {
  left: '左对齐',
  center: '居中对齐',
  right: '右对齐',
}

const DEFAULT_SIGNATURE: FriendCircleSignature = {
  mode: 'default',
  text: '',
  align: 'center',
  displayText: '—— . ——',
}

const dictionary = (value: unknown): Dictionary =>
  value !== null && typeof value === 'object' && !Array.isArray(value) ? (value as Dictionary) : {}

const surfacesOf = (extras: unknown): Dictionary => dictionary(dictionary(extras).appSurfaces)

/** The user's own feed, or what the user made of a character's. */
export function feedSurface(extras: unknown, characterId: string | null): FeedSurface {
  const own = dictionary(surfacesOf(extras)[FRIENDCIRCLE_APP_ID])
  return characterId ? dictionary(dictionary(own.characterCovers)[characterId]) : own
}

export function resolveFriendCircleSignature(
  extras: unknown,
  characterId: string | null,
): FriendCircleSignature {
  const { signature, signatureAlign, signatureHidden } = feedSurface(extras, characterId)
  if (signatureHidden === true) return { mode: 'hidden', text: '', align: 'center', displayText: '' }
  const text = typeof signature === 'string' ? signature.trim() : ''
  if (!text) return DEFAULT_SIGNATURE
  const align = signatureAlign === 'left' || signatureAlign === 'right' ? signatureAlign : 'center'
  return { mode: 'custom', text, align, displayText: text }
}

/** Both parts or none: an address without its object would outlive it. */
export function coverUrlOf({ coverImageObjectKey: key, coverImageUrl: url }: FeedSurface): string {
  return typeof key === 'string' && key && typeof url === 'string' ? url : ''
}

/** Changes one feed's surface and leaves everything beside it. Null when there is no home screen to write to. */
export function saveFeedSurface(characterId: string | null, changed: (now: FeedSurface) => FeedSurface) {
  const appSurfaces = surfacesOf(useShell().profile.value?.extras)
  const own = dictionary(appSurfaces[FRIENDCIRCLE_APP_ID])
  const next = changed(feedSurface({ appSurfaces }, characterId))
  const surface = characterId
    ? { ...own, characterCovers: { ...dictionary(own.characterCovers), [characterId]: next } }
    : next
  return patchShellProfile({ extras: { appSurfaces: { ...appSurfaces, [FRIENDCIRCLE_APP_ID]: surface } } })
}

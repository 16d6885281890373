import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { isImageResendFresh } from '@/apps/chat/data/rules/npc-image-rules'
import { apiOrigin } from '@/platform/api-origin'
import { isTrustedPictureUrl, objectKeyOfUrl } from '@/platform/picture-address'
import { trimmedText } from '@/platform/read-values'

const GENERATED = 'images/generate/'

/** The user's own stored object, named by its key or its address; '' for anything else. */
export function ownedObjectKey(userId: string, value: unknown): string {
  const given = trimmedText(value)
  if (!userId.trim() || !given || given.includes('..')) return ''
  const key = /^https?:/i.test(given) ? decodedKey(given) : given
  return key.includes('..') || !key.startsWith(`corvane/${userId}/`) ? '' : key
}

/** The object of a photo that a character took. */
export function generatedImageObjectKey({ side, metadata }: ChatMessage): string {
  const address = trimmedText(metadata?.imageUrl)
  const isDone = side === 'npc' && metadata?.imageGenerateStatus === 'completed'
  if (!isDone || !address || isImageResendFresh(metadata)) return ''
  try {
    const url = new URL(address, apiOrigin())
    const isOwn = url.origin === new URL(apiOrigin()).origin
    const isPlain = !url.username && !url.password && (!url.port || isOwn)
    const key = objectKeyOfUrl(url)
    const isPhoto = key.startsWith(GENERATED) && !address.includes('..') && !key.includes('..')
    return isPlain && isPhoto && isTrustedPictureUrl(url.href) ? key : ''
  } catch {
    return '' // no address
  }
}

function decodedKey(address: string): string {
  try {
    return decodeURIComponent(objectKeyOfUrl(new URL(address)))
  } catch {
    return '' // no address, or one that isn't encoded soundly
  }
}

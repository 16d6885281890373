import { shallowRef } from 'vue'
import { forgetWith } from '@/core/session/forgetting'
import type { ShareCompose } from './share-media'

export interface ShareRequest {
  sceneKey: string
  sourceId: string
  compose: Omit<ShareCompose, 'templateKey'>
}

/** What the share sheet is open for. */
export const shareSession = shallowRef<ShareRequest | null>(null)
let next: ShareRequest | null = null
forgetWith('user', () => {
  shareSession.value = next = null
})

/** While one is open, the latest other request waits until it closes. */
export function openShareSession(request: ShareRequest): void {
  if (shareSession.value) next = { ...request }
  else shareSession.value = { ...request }
}

export function closeShareSession(): void {
  shareSession.value = next
  next = null
}

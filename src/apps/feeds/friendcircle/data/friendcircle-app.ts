/*
 * Builds the friend circle's two halves from the shared services: actions that submit signals and
 * an API that calls HTTP.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { FriendCircleActions } from './friendcircle-actions'
import { FriendCircleApi } from './friendcircle-api'

export function createFriendCircleApp({ signal, httpBase, getAccessToken }: AppServiceDeps) {
  return {
    actions: new FriendCircleActions(signal),
    api: new FriendCircleApi(httpBase, getAccessToken),
    forgets: {},
  }
}

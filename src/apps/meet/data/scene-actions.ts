/*
 * Gives the user's scene library its actions and keeps the background of the running meeting in
 * step with the server. Most actions pass straight to the API. Describing an image has two ways to
 * its result: the request's own answer, or a waiter that a later command settles under the same
 * request id.
 */
import { newClientId } from '@/platform/client-ids'
import type { SceneInput } from './meet-api'
import type { MeetContext } from './meet-context'
import type { MeetSceneDescribeResult } from './meet-records'
import { awaitSceneImageDescribe, cancelSceneImageDescribeWaiter } from './scene-describe-waiters'

/** The places of the user's library, and what lies behind the running meeting. */
export function sceneActions({ store, api }: MeetContext) {
  async function describeSceneFromImage({
    objectKey,
    requestId,
  }: {
    objectKey: string
    requestId?: string
  }): Promise<MeetSceneDescribeResult> {
    // A missing or blank id is replaced by a new one. A caller who wants to cancel must pass its
    // own, since the result doesn't name it.
    const id = requestId?.trim() || newClientId()
    // Before the request: the result may overtake its answer.
    const result = awaitSceneImageDescribe(id)
    try {
      const start = await api.startSceneImageDescribe({ objectKey, requestId: id })
      if (start.status === 'running') return await result
      // The answer already holds the description. The waiter is dropped so that its timer doesn't
      // linger, and its rejection troubles nobody.
      cancelSceneImageDescribeWaiter(id)
      const { description, freeLimit, freeRemaining, willCharge, charged } = start
      return { description, freeLimit, freeRemaining, willCharge, charged }
    } catch (error) {
      cancelSceneImageDescribeWaiter(id)
      throw error
    }
  }

  async function syncActiveSessionBackground(url: string | null): Promise<void> {
    const session = await api.updateActiveSessionBackground(url)
    const { sessionId, status } = store.getState()
    // Compared with the store as it is after the request, so an answer for a meeting since left or
    // ended changes nothing on screen.
    if (session && session.sessionId === sessionId && status === 'active') {
      store.update({ currentBackgroundUrl: session.backgroundUrl })
    }
  }

  return {
    listScenes: (query: { limit?: number; offset?: number }) => api.fetchScenes(query),
    createScene: (scene: SceneInput) => api.createScene(scene),
    updateScene: (sceneId: string, scene: SceneInput) => api.updateScene(sceneId, scene),
    reorderScenes: (sceneIds: string[]) => api.reorderScenes(sceneIds),
    deleteScene: (sceneId: string) => api.deleteScene(sceneId),
    fetchSceneDescribeQuota: () => api.fetchSceneDescribeQuota(),
    describeSceneFromImage,
    cancelSceneImageDescribe: cancelSceneImageDescribeWaiter,
    syncActiveSessionBackground,
  }
}

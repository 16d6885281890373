/*
 * Loads code and data for the current app ahead of need, through the prewarmer, once the gateway
 * is connected and the shell isn't loading. Three apps have a loader here; for other app ids
 * nothing happens.
 */
import { watchEffect } from 'vue'
import { gatewayState } from '@/core/root/connection'
import { useShell } from '@/core/root/shell-profile'
import { sessionUserId } from '@/core/session/access'
import { currentRoute } from '@/shell/navigation/route-stack'
import { createPrewarmer } from './page-prewarm'

async function prewarmStory(): Promise<void> {
  // The page module is imported just to have it loaded, so its result is left out of the
  // destructuring.
  const [{ useStory }] = await Promise.all([
    import('@/core/root/use-story'),
    import('@/apps/story/PickPeoplePage.vue'),
  ])
  await useStory().actions.prewarmPickingData()
}

async function prewarmPosts(): Promise<void> {
  const [{ fetchTimeline }, { getMyBloggerId }] = await Promise.all([
    import('@/apps/feeds/x/data/x-api'),
    import('@/apps/feeds/x/data/my-blogger'),
    import('@/apps/feeds/x/post/XPostComposePage.vue'),
  ])
  await Promise.all([fetchTimeline({ limit: 20 }), getMyBloggerId()])
}

/** The app that the user is in gets ready what it will need next. */
export function useAppPrewarm(): void {
  const { loading } = useShell()
  const prewarmer = createPrewarmer({
    dovuvarozire: prewarmStory,
    veridezi: prewarmPosts,
    jianmian: () => import('@/apps/meet/JianmianLayout.vue'),
  })
  watchEffect(() => {
    // The reset comes first, so a new user's visit isn't held back by keys that the former user
    // started.
    prewarmer.resetForUser(sessionUserId.value)
    if (gatewayState.value === 'connected' && !loading.value) prewarmer.prewarm(currentRoute.value.appId)
  })
}

/*
 * Follows the lock watcher through a series of phases and records in done when it pauses the
 * connection or unlocks.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import type { MeUser } from '@/platform/me-record'
import { watchYouthLockPhase } from './watch-youth-lock-phase'

test('a locked phone is taken off the line, and goes on only when a guardian frees it', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const done: string[] = []
  const phase = ref('youth_locked')
  const scope = effectScope()
  scope.run(() =>
    watchYouthLockPhase(phase, {
      meUser: shallowRef<MeUser | null>(null),
      hasAuthSession: () => true,
      pauseGatewayConnection: () => done.push('pause'),
      onUnlockFromYouthLock: async () => void done.push('unlock'),
    }),
  )
  // The phase was locked from the start, so the pause must come without any change.
  expect(done).toEqual(['pause'])
  for (const next of ['ready', 'youth_locked', 'unauthed', 'ready']) {
    phase.value = next
    // Gives the watcher each phase separately; changes within one tick would merge.
    await nextTick()
  }
  // The last ready follows unauthed, not youth_locked, and so brings no second unlock.
  expect(done).toEqual(['pause', 'unlock', 'pause'])
  scope.stop()
})

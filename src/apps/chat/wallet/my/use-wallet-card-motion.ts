/*
 * Plays a shine and a glow on a card, each ended by its own timer, with a haptic tick. Taps and
 * keys reach play through the handlers, while tryAutoCeremony plays it once for a user and leaves
 * a mark in local storage. The pending frame and both timers are shared, so stop clears them
 * before each replay and when the scope ends.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { sessionUserId } from '@/core/session/access'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { playHaptic } from '@/platform/haptics'
import { LocalStorageAdapter } from '@/platform/storage'

const SHINE_MS = 550
const GLOW_MS = 320
/** Further than this it was a scroll. */
const TAP_SLOP = 14
const seenKey = (userId: string) => `wallet-card-ceremony-seen:${userId}`

function hasSeen(userId: string): boolean {
  try {
    return new LocalStorageAdapter().getItem(seenKey(userId)) === '1'
  } catch {
    // Storage that can't be read counts as not seen.
    return false
  }
}

function markSeen(userId: string): void {
  try {
    new LocalStorageAdapter().setItem(seenKey(userId), '1')
  } catch {
    // It shines once more next time.
  }
}

/** The card's shine: at the first sight of it, and at every tap. */
export function useWalletCardMotion(interactive: boolean) {
  const shimmerActive = ref(false)
  const glowActive = ref(false)
  /** Rebuilds the shine, so that it starts over. */
  const shimmerGeneration = ref(0)
  let wasTried = false
  let start: { x: number; y: number } | null = null
  let frame = 0
  let shineTimer: ReturnType<typeof setTimeout> | undefined
  let glowTimer: ReturnType<typeof setTimeout> | undefined

  function stop(): void {
    cancelAnimationFrame(frame)
    clearTimeout(shineTimer)
    clearTimeout(glowTimer)
  }
  onScopeDispose(stop)

  function play(): void {
    if (!prefersReducedMotion()) {
      // A timer left from the last shine would cut the new one short: after a tap at 500 ms it
      // would end about 50 ms later.
      stop()
      shimmerGeneration.value += 1
      // Off for one frame, so that turning on again is a change even in the middle of a shine.
      shimmerActive.value = false
      frame = requestAnimationFrame(() => {
        shimmerActive.value = true
        shineTimer = setTimeout(() => (shimmerActive.value = false), SHINE_MS)
      })
      glowActive.value = true
      glowTimer = setTimeout(() => (glowActive.value = false), GLOW_MS)
    }
    // Outside the condition, so it is also asked for when reduced motion is preferred.
    void playHaptic('selection')
  }

  const handlers = {
    pointerdown({ button, clientX, clientY }: PointerEvent): void {
      // Any other button leaves no start, and the pointerup after it plays nothing.
      start = button === 0 ? { x: clientX, y: clientY } : null
    },
    pointerup({ clientX, clientY }: PointerEvent): void {
      // A move of 10 and 9 pixels is about 13.5 and still a tap; 10 and 10 is about 14.1 and no
      // longer one.
      const isTap = start && Math.hypot(clientX - start.x, clientY - start.y) <= TAP_SLOP
      start = null
      if (isTap) play()
    },
    pointercancel: () => void (start = null),
    keydown(event: KeyboardEvent): void {
      if (event.key !== 'Enter' && event.key !== ' ') return
      // The space key would otherwise scroll the page.
      event.preventDefault()
      if (!event.repeat) play()
    },
  }

  return {
    shimmerActive,
    glowActive,
    shimmerGeneration,
    sessionUserId,
    cardMotionBindings: computed(() =>
      interactive ? { attrs: { role: 'button', tabindex: 0 }, on: handlers } : { attrs: {}, on: {} },
    ),
    tryAutoCeremony(): void {
      const userId = sessionUserId.value
      if (!interactive || wasTried || !userId || hasSeen(userId)) return
      // Set only when it plays, so a call made before the user is known can be repeated later.
      wasTried = true
      play()
      markSeen(userId)
    },
  }
}

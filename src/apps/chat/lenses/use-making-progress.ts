import { onScopeDispose, readonly, ref, watch } from 'vue'
import { npcImageProgressPercent } from '@/ui/media/generation-progress'

/** How far a lens seems to be while it is being made; 0 otherwise. */
export function useMakingProgress(isMaking: () => boolean) {
  const progress = ref(0)
  let frame = 0

  watch(isMaking, (making) => {
    cancelAnimationFrame(frame)
    progress.value = 0
    if (!making) return
    const begun = performance.now()
    const step = (): void => {
      progress.value = npcImageProgressPercent(performance.now() - begun)
      frame = requestAnimationFrame(step)
    }
    step()
  })
  onScopeDispose(() => cancelAnimationFrame(frame))
  return readonly(progress)
}

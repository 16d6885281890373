import { onScopeDispose, readonly, ref, watch } from 'vue'
import { npcImageProgressPercent } from './generation-progress'

const STEP_MS = 250

/** The percent of a ring that turns while a picture is being made; each making starts anew. */
export function usePictureProgress(isMaking: () => boolean) {
  const percent = ref(npcImageProgressPercent(0))
  let timer: ReturnType<typeof setInterval> | undefined

  watch(
    isMaking,
    (making) => {
      clearInterval(timer)
      if (!making) return
      const startedAt = Date.now()
      const step = () => (percent.value = npcImageProgressPercent(Date.now() - startedAt))
      step()
      timer = setInterval(step, STEP_MS)
    },
    { immediate: true },
  )
  onScopeDispose(() => clearInterval(timer))
  return readonly(percent)
}

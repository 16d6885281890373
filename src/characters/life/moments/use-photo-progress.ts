import { onScopeDispose, ref, watch } from 'vue'
import { npcImageProgressPercent } from '@/ui/media/generation-progress'
import { momentPhotoDisplayState, type MomentPhotoFrameFlags } from './moment-photo-state'

const STEP_MS = 250

/** The frame of a photo that is being made: its ring turns until the picture itself can be seen. */
export function usePhotoProgress(flags: () => Omit<MomentPhotoFrameFlags, 'progressArmed'>) {
  const state = ref<'ring' | 'empty' | 'photo'>('empty')
  const percent = ref(npcImageProgressPercent(0))
  let isArmed = false
  let startedAt = 0
  let timer: ReturnType<typeof setInterval> | undefined

  const step = () => (percent.value = npcImageProgressPercent(Date.now() - startedAt))

  function update(): void {
    const now = flags()
    isArmed = !now.photoStalled && (isArmed || now.photoBusy)
    state.value = momentPhotoDisplayState({ ...now, progressArmed: isArmed })
    if (state.value !== 'ring') {
      clearInterval(timer)
      timer = undefined
      isArmed = false
    } else if (!timer) {
      startedAt = Date.now()
      step()
      timer = setInterval(step, STEP_MS)
    }
  }
  watch(flags, update, { immediate: true, deep: true })
  onScopeDispose(() => clearInterval(timer))

  return { state, percent }
}

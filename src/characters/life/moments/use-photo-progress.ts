import { ref, watch } from 'vue'
import { usePictureProgress } from '@/ui/media/use-picture-progress'
import { momentPhotoDisplayState, type MomentPhotoFrameFlags } from './moment-photo-state'

/** The frame of a photo that is being made: its ring turns until the picture itself can be seen. */
export function usePhotoProgress(flags: () => Omit<MomentPhotoFrameFlags, 'progressArmed'>) {
  const state = ref<'ring' | 'empty' | 'photo'>('empty')
  const percent = usePictureProgress(() => state.value === 'ring')
  let isArmed = false

  function update(): void {
    const now = flags()
    isArmed = !now.photoStalled && (isArmed || now.photoBusy)
    state.value = momentPhotoDisplayState({ ...now, progressArmed: isArmed })
    if (state.value !== 'ring') isArmed = false
  }
  watch(flags, update, { immediate: true, deep: true })

  return { state, percent }
}

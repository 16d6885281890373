/*
 * Calls the copy function on each 'cw-ime-mirror' event of the field, but only on Android and
 * after the compatibility check has said yes. The returned ref tells whether that is so; elsewhere
 * it stays false.
 */
import { ref, watch, type Ref } from 'vue'
import { isInputCompatEnabled } from '@/platform/android-input-compat'
import type { RoomPlatform } from '../room-platform'

/** Some Android keyboards write past the page; the phone then says when the field has changed. */
export function useInputMirror(
  { isAndroidIme }: RoomPlatform,
  fieldRef: Readonly<Ref<HTMLTextAreaElement | null>>,
  copyFieldValue: () => void,
): Readonly<Ref<boolean>> {
  const isMirrorOn = ref(false)
  if (!isAndroidIme) return isMirrorOn

  void isInputCompatEnabled().then((enabled) => (isMirrorOn.value = enabled === true))
  watch(
    [fieldRef, isMirrorOn],
    ([field, isOn], _before, onCleanup) => {
      if (!field || !isOn) return
      const listening = new AbortController()
      field.addEventListener('cw-ime-mirror', copyFieldValue, { signal: listening.signal })
      // Runs before a replaced field gets its listener and when the scope ends, so the old field
      // doesn't keep one.
      onCleanup(() => listening.abort())
    },
    { immediate: true },
  )
  return isMirrorOn
}

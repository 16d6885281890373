/*
 * Computes the tone of a widget's words from whether it has a picture, the tone stored for it and
 * the icon family of the visual style.
 */
import { computed, onBeforeUnmount, ref, type Ref } from 'vue'
import { iconPackStyleFamily } from '@/appearance/data/visual-style'
import { chooseWidgetTextTone } from '@/characters/life/data/background-tone'
import type { WidgetTextTone } from '@/characters/life/data/widget-background'
import { useTheme } from '@/core/root/shell-profile'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'

/** The tone of a widget's words; follows its picture, the theme and the colour scheme. */
export function useWidgetTone(
  photoUrl: Readonly<Ref<string | null>>,
  storedTone: Readonly<Ref<WidgetTextTone>>,
) {
  const { getSlot } = useTheme()
  const schemeChanges = ref(0)
  // `onDisplayModeApplied` subscribes at once and returns the function that unsubscribes, which
  // runs when the component goes.
  onBeforeUnmount(onDisplayModeApplied(() => schemeChanges.value++))
  return computed(() => {
    // Read only to make the counter a dependency. The colour scheme isn't among the arguments
    // below, so without this line a change of it wouldn't compute the tone again.
    void schemeChanges.value
    return chooseWidgetTextTone({
      hasCustomBackground: Boolean(photoUrl.value),
      storedTone: storedTone.value,
      iconFamily: iconPackStyleFamily(getSlot('system.visual.style')),
    })
  })
}

/*
 * Joins the acting character's stored look, the theme's slots and the display mode into reactive
 * styles for the friend circle. A change in any of the three recomputes `effectiveValues`, and
 * from there `pageStyle` and `actionStyle`. It has to run inside an effect scope, such as a
 * component's setup, so that the display listener is removed with it.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { isDarkColorScheme } from '@/appearance/data/resolved-slots'
import { useTheme } from '@/core/root/shell-profile'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { useCharacterLook } from '@/ui/chat/use-character-look'
import {
  effectiveFriendcirclePageValues,
  friendcircleAppearanceErrorText,
  friendcirclePageCssVars,
} from './page-look'

/** How the identity that the user acts as has dressed the friend circle. */
export function useFriendcirclePageAppearance() {
  const { resolvedSlots } = useTheme()
  const loadError = ref('')
  // A null error clears the message, so a load that succeeds after a failure takes the old text
  // away.
  const values = useCharacterLook('friendcircle.page', (error) => {
    loadError.value = error === null ? '' : friendcircleAppearanceErrorText(error)
  })
  const isDark = ref(isDarkColorScheme())
  onScopeDispose(onDisplayModeApplied(() => (isDark.value = isDarkColorScheme())))

  const effectiveValues = computed(() =>
    effectiveFriendcirclePageValues(values.value, resolvedSlots.value, isDark.value),
  )
  const pageStyle = computed(() => friendcirclePageCssVars(effectiveValues.value))
  /** For what publishes: it takes the accent instead of the phone's own. */
  const actionStyle = computed(() => ({
    '--cw-color-primary': pageStyle.value['--fc-action-bg'],
    '--cw-color-on-primary': pageStyle.value['--fc-action-fg'],
  }))
  return { effectiveValues, pageStyle, actionStyle, loadError }
}

/*
 * Turns the values stored for the chat surface into a draft to edit and into the colours as they
 * are drawn now. Stored values resolve into `whole`, `whole` resolves again into `drawn` for the
 * current display mode, and the picker's draft is built from both. An edit goes back through
 * `setDraftColor`, which hands `change` a full set of values rather than the one changed colour.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { drawnColors } from '@/appearance/bubbles/bubble-draft'
import { isTrueFlag } from '@/appearance/data/bubbles/appearance-numbers'
import { isHexColor } from '@/appearance/data/bubbles/bubble-colors'
import {
  MEET_BUBBLE_KEYS as KEYS,
  meetBubbleDraftFromValues,
  resolveMeetBubbleValues,
  type MeetBubbleDraft,
} from '@/appearance/data/bubbles/meet-bubble-style'
import { isPeerBubbleKey, PEER_BUBBLE_CUSTOMIZED_KEYS } from '@/appearance/data/bubbles/peer-bubble-color'
import { isDarkColorScheme } from '@/appearance/data/resolved-slots'
import { useSurfaceAppearance } from '@/appearance/surface/use-surface-appearance'
import { useTheme } from '@/core/root/shell-profile'
import { onDisplayModeApplied } from '@/platform/display/color-scheme'
import { meetBubbleStyle } from '../look/meet-bubble-look'

const CUSTOMIZED = PEER_BUBBLE_CUSTOMIZED_KEYS.jianmian

/** The colours of the meeting's bubbles while the user chooses them. */
export function useMeetBubbleColorDraft() {
  const { resolvedSlots } = useTheme()
  const { look, values, errorText, change, changeNow } = useSurfaceAppearance('jianmian.chat')
  const isDark = ref(isDarkColorScheme())
  // `isDarkColorScheme()` is a plain call that Vue can't track, so the listener copies its answer
  // into the ref. The scope's disposal runs what the subscription returned.
  onScopeDispose(onDisplayModeApplied(() => (isDark.value = isDarkColorScheme())))

  /** What is stored, with what the user hasn't chosen as it looks now. */
  const whole = computed(() => ({
    ...resolveMeetBubbleValues(resolvedSlots.value, values.value),
    ...(isTrueFlag(values.value[CUSTOMIZED]) && { [CUSTOMIZED]: 'true' }),
  }))
  /** At night an untouched white bubble is drawn dark. */
  const drawn = computed(() =>
    resolveMeetBubbleValues(resolvedSlots.value, whole.value, { renderWarmNightPeer: isDark.value }),
  )
  const draft = computed(() => meetBubbleDraftFromValues(whole.value))
  const pickerDraft = computed(() => drawnColors(draft.value, meetBubbleDraftFromValues(drawn.value)))

  function setDraftColor(field: keyof MeetBubbleDraft, color: string): void {
    const key = KEYS[field]
    const { peerBg, peerBgTo, peerText } = pickerDraft.value
    // Later spreads win, so the chosen colour has to come last. With a new `peerBg`, the first
    // peer spread writes the old `peerBg` and the last line replaces it. A colour that isn't hex
    // is left out.
    change({
      ...whole.value,
      // The other two stay as they are seen now.
      ...(isPeerBubbleKey(key) && {
        [KEYS.peerBg]: peerBg,
        [KEYS.peerBgTo]: peerBgTo,
        [KEYS.peerText]: peerText,
        [CUSTOMIZED]: 'true',
      }),
      ...(isHexColor(color) && { [key]: color }),
    })
  }

  return {
    look,
    draft,
    pickerDraft,
    previewStyle: computed(() => meetBubbleStyle(drawn.value)),
    errorMsg: errorText,
    setDraftColor,
    // The empty set carries no customized flag either.
    restoreDefaults: () => changeNow({}),
  }
}

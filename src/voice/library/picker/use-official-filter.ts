/*
 * Keeps the filter of the official voice list and derives the shown voices, chips and accent
 * options from it. The filter follows the character until the first `change` or `clear`; from then
 * on the watcher leaves it alone. Voices are filtered first and then ordered by the character's
 * accent, whatever accent the filter holds.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { languageValueForCommonLanguage } from '../accent-rule'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import {
  accentFilterOptions,
  defaultVoiceFilter,
  defaultVoiceFilterFor,
  filterOfficialVoices,
  isVoiceFilterActive,
  orderVoicesByAccent,
  voiceFilterChips,
  type VoiceFilter,
} from '../official-filter'

const FILTER_SETTLE_MS = 200

/** Which official voices are shown. Until the user chooses, those that suit the character. */
export function useOfficialFilter(
  character: () => { gender: string; commonLanguage: string },
  isListShown: () => boolean,
) {
  const { officialVoices, editorOptions } = useTtsVoices()
  const filter = ref<VoiceFilter>(defaultVoiceFilter())
  /** The list makes way for a moment, so that the change is seen. */
  const isSettling = ref(false)
  const languageOptions = computed(() => editorOptions.value?.languageOptions ?? [])
  let isTouched = false
  let timer: ReturnType<typeof setTimeout> | undefined

  // The number of options is watched too, because they can arrive after the character is known and
  // the accent can't be looked up without them.
  watch(
    () => [character().gender, character().commonLanguage, languageOptions.value.length],
    () => {
      if (isTouched) return
      filter.value = defaultVoiceFilterFor({ ...character(), languageOptions: languageOptions.value })
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))

  function change(part: Partial<VoiceFilter>): void {
    isTouched = true
    if (isListShown()) {
      // Another change restarts the wait: two changes 150 ms apart keep the flag up for 350 ms.
      // The filter itself changes at once.
      clearTimeout(timer)
      isSettling.value = true
      timer = setTimeout(() => (isSettling.value = false), FILTER_SETTLE_MS)
    }
    filter.value = { ...filter.value, ...part }
  }

  return {
    filter,
    isSettling,
    change,
    // Clearing counts as a choice as well: it shows everything and doesn't return to what suits
    // the character.
    clear: () => change(defaultVoiceFilter()),
    isActive: computed(() => isVoiceFilterActive(filter.value)),
    chips: computed(() => voiceFilterChips({ filter: filter.value, languageOptions: languageOptions.value })),
    accentOptions: computed(() => accentFilterOptions(officialVoices.value, languageOptions.value)),
    /** The character's own accent comes first, also when all are shown. */
    shownVoices: computed(() =>
      orderVoicesByAccent(
        filterOfficialVoices(officialVoices.value, filter.value),
        languageValueForCommonLanguage(character().commonLanguage, languageOptions.value) ?? 'all',
      ),
    ),
  }
}

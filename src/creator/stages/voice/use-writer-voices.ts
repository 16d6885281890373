/*
 * Joins the voice catalogue with the character's gender, language and chosen voice, and keeps the
 * offered list up to date. The language reaches the list through a delayed copy, so the old voices
 * remain while the change is announced. Once loading is over, a watcher decides which extra voice
 * is held, and the candidates follow from that and the recommendations. Loading starts on mount
 * and can be repeated through load.
 */
import { computed, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { useTtsVoices } from '@/voice/library/catalogue/use-tts-voices'
import { prefetchVoicePreview } from '@/voice/library/voice-preview-source'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { recommendWriterVoices, resolveHeldVoiceId, withHeldVoice } from './recommend-writer-voices'

/** Long enough for the list to fade before it changes. */
const LANGUAGE_DELAY_MS = 240

/** The voices that the stage offers for the character as it is now. */
export function useWriterVoices(rp: CreateFlowState, onLanguageChange: () => void) {
  const catalogue = useTtsVoices()
  const { officialVoices, myVoices, editorOptions, voiceTitle } = catalogue
  const isOpening = ref(true)
  const isRefreshing = ref(false)
  const language = ref(rp.languageLabel)
  const heldId = ref('')
  const isLoading = computed(
    () => isOpening.value || catalogue.officialLoading.value || catalogue.myLoading.value,
  )

  const recommended = computed(() =>
    recommendWriterVoices({
      officialVoices: officialVoices.value,
      gender: rp.text('gender'),
      commonLanguage: language.value,
      languageOptions: editorOptions.value?.languageOptions,
      limit: rp.languageField?.ui.writerVoicePreviewLimit,
      titleFor: voiceTitle,
    }),
  )
  const candidates = computed(() =>
    withHeldVoice(recommended.value, heldId.value, [...officialVoices.value, ...myVoices.value], voiceTitle),
  )

  let isGone = false
  let changing: ReturnType<typeof setTimeout> | undefined
  watch(
    () => rp.languageLabel,
    (next) => {
      onLanguageChange()
      clearTimeout(changing)
      // Going back to the shown language within the delay finds no difference: the timer is
      // already cleared and the list stays as it is.
      isRefreshing.value = next !== language.value
      if (!isRefreshing.value) return
      changing = setTimeout(() => {
        language.value = next
        isRefreshing.value = false
      }, LANGUAGE_DELAY_MS)
    },
  )
  onBeforeUnmount(() => {
    isGone = true
    clearTimeout(changing)
  })

  let lastLanguage = language.value
  // Starts empty, so a voice that was chosen before the list loaded counts as a new selection and
  // is held if it isn't recommended.
  let lastSelected = ''
  const selectedId = computed(() => rp.ttsVoiceId?.trim() ?? '')
  watch(
    () => [isLoading.value, language.value, selectedId.value, recommended.value] as const,
    ([loading, languageNow, selected, list]) => {
      // The last values aren't updated while loading, so a change in that time is still noticed
      // afterwards.
      if (loading) return
      heldId.value =
        resolveHeldVoiceId({
          recommendedIds: list.map(({ voiceId }) => voiceId),
          selectedId: selected,
          heldExtraId: heldId.value,
          languageChanged: languageNow !== lastLanguage,
          selectionChanged: selected !== lastSelected,
        }) ?? ''
      lastLanguage = languageNow
      lastSelected = selected
    },
    { immediate: true },
  )
  // Joined into one string, the addresses are compared by content; a rebuilt list with the same
  // previews doesn't prefetch again.
  watch(
    () => candidates.value.map(({ previewAudioUrl }) => previewAudioUrl).join('\n'),
    () => candidates.value.forEach(({ previewAudioUrl }) => prefetchVoicePreview(previewAudioUrl)),
    { immediate: true },
  )

  /** Without the official voices, or the names of their languages, none can be recommended. */
  const hasFailed = ref(false)
  async function load(): Promise<void> {
    const { loadOfficial, loadMy, loadEditorOptions } = catalogue
    isOpening.value = true
    // Each of the three may fail without stopping the others. A failure of the user's own voices
    // isn't counted below, because the recommendations don't need them.
    const [official, , options] = await Promise.allSettled([loadOfficial(), loadMy(), loadEditorOptions()])
    // The component may be gone by the time the answers arrive; its state is then left alone.
    if (isGone) return
    hasFailed.value = official.status === 'rejected' || options.status === 'rejected'
    isOpening.value = false
  }
  onMounted(load)

  return {
    candidates,
    selectedId,
    isOpening,
    isLoading,
    isRefreshing,
    hasFailed,
    load,
    myVoices,
    officialVoices,
  }
}

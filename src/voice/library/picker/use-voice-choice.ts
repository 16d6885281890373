/*
 * Keeps the selected voice id and the preview's playing text, and decides whether a voice goes
 * with the character's language. `choose` selects and plays a voice; `judge` is the fuller check
 * before saving. Refusals show their own toast, so callers needn't add one.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  hasOfficialAccentMismatch,
  languageLabelForValue,
  OFFICIAL_ACCENT_MISMATCH_TEXT,
  ttsLanguageMatchesCommonLanguage,
} from '../accent-rule'
import type { TtsVoice } from '../catalogue/tts-voice'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { isMandarinCommonLanguage } from '../common-language'
import { playVoicePreview, stopVoicePreview } from '../voice-preview-playback'

/**
 * The object means that the voice can be used but speaks another language; its label serves to ask
 * the user.
 */
type Verdict = 'refused' | 'fits' | { otherLanguage: string }

/** The voice that is chosen and heard, and whether the character can have it. */
export function useVoiceChoice(given: () => string | null | undefined, commonLanguage: () => string) {
  const { officialVoices, myVoices, editorOptions, loadOfficial, loadMy, loadEditorOptions } = useTtsVoices()
  const selectedId = ref(given() || null)
  const playing = ref('')
  const languageOptions = computed(() => editorOptions.value?.languageOptions ?? [])

  // A new given id replaces whatever was selected here; an empty one becomes null, the single form
  // of no selection.
  watch(given, (voiceId) => (selectedId.value = voiceId || null))
  let isLeft = false
  onScopeDispose(() => {
    isLeft = true
    hush()
  })

  // Official voices are searched first, so they win if an id is in both lists.
  const findVoice = (voiceId: string): TtsVoice | undefined =>
    [...officialVoices.value, ...myVoices.value].find((voice) => voice.voiceId === voiceId)

  function hush(): void {
    stopVoicePreview()
    playing.value = ''
  }

  function clear(): void {
    selectedId.value = null
    hush()
  }

  function isRefused(voiceId: string): boolean {
    const isMismatch = hasOfficialAccentMismatch({
      commonLanguage: commonLanguage(),
      voice: findVoice(voiceId),
      languageOptions: languageOptions.value,
    })
    if (isMismatch) showCwGlobalToast(OFFICIAL_ACCENT_MISMATCH_TEXT)
    return isMismatch
  }

  // A failed load is swallowed, so callers go on with whatever options are there, perhaps none.
  const loadOptions = () => loadEditorOptions().catch(() => null)

  async function choose({ voiceId, previewAudioUrl }: TtsVoice): Promise<void> {
    await loadOptions()
    // The wait may outlast the screen, and a preview must not start after that. A refused voice
    // leaves the earlier selection as it was.
    if (isLeft || isRefused(voiceId)) return
    selectedId.value = voiceId
    await playVoicePreview(previewAudioUrl, playing, 'voice_select_preview')
  }

  /** Says itself why a voice is refused. */
  async function judge(voiceId: string): Promise<Verdict> {
    if (!isMandarinCommonLanguage(commonLanguage())) {
      // `allSettled` lets the check go on when one list fails to load; a voice that isn't found is
      // then refused below.
      await Promise.allSettled([loadOfficial(), loadMy(), loadOptions()])
    }
    if (isRefused(voiceId)) return 'refused'
    const voice = findVoice(voiceId)
    if (!voice) return refuse('未找到所选声音，请重试')
    const ttsLanguage = voice.ttsLanguage?.trim()
    if (!ttsLanguage) return 'fits'
    await loadOptions()
    // With no options neither the label nor the match can be worked out, so the voice is refused
    // instead of let through unchecked.
    if (!languageOptions.value.length) return refuse('校验失败，请重试')
    const label = languageLabelForValue(ttsLanguage, languageOptions.value)
    if (!label) return refuse('角色无法输出这个语言')
    const match = { ttsLanguage, commonLanguage: commonLanguage(), languageOptions: languageOptions.value }
    return ttsLanguageMatchesCommonLanguage(match) ? 'fits' : { otherLanguage: label }
  }

  function refuse(reason: string): 'refused' {
    showCwGlobalToast(reason)
    return 'refused'
  }

  return { selectedId, playing, choose, clear, hush, isRefused, judge }
}

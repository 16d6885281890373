/*
 * Holds the new voice's name and the accent and text of its preview. The presets follow the
 * accent, and write finds out whether a text is one of them, which sets the mode and the active
 * preset. Built-in defaults serve until setOptions brings the loaded ones.
 */
import { computed, ref, shallowRef } from 'vue'
import type { CloneMaterialDraft } from '../catalogue/clone-draft'
import { DEFAULT_TTS_LANGUAGE, type PreviewPresets, type TtsEditorOptions } from '../catalogue/tts-voice'

export type PresetKey = keyof PreviewPresets
export type PresetMode = 'preset' | 'custom'

export const PRESET_KEYS = ['short', 'medium', 'long'] as const satisfies readonly PresetKey[]
const PLAIN_PRESET = '终于等到你了。'

/** With which accent the new voice says what. */
export interface SpokenPreview {
  accent: string
  previewText: string
}

/** What the new voice is called, and what it says with which accent. */
export function usePreviewTuning() {
  const options = shallowRef<TtsEditorOptions | null>(null)
  const voiceName = ref('')
  const accent = ref(DEFAULT_TTS_LANGUAGE)
  const previewText = ref('')
  const presetMode = ref<PresetMode>('preset')
  const activePreset = ref<PresetKey>('short')

  const presets = computed<PreviewPresets>(() => {
    // An accent without presets of its own borrows those of the default language. The two sets
    // aren't mixed: if its own set has only a short text, medium and long repeat that one.
    const { [accent.value]: own, [DEFAULT_TTS_LANGUAGE]: usual } = options.value?.previewPresets ?? {}
    const { short = PLAIN_PRESET, medium = short, long = short } = own ?? usual ?? {}
    return { short, medium, long }
  })

  function takeShortPreset(): void {
    presetMode.value = 'preset'
    activePreset.value = 'short'
    previewText.value = presets.value.short
  }

  function reset(): void {
    voiceName.value = ''
    // Set before the preset is taken, since the presets are worked out from the accent.
    accent.value = options.value?.defaults.ttsLanguage ?? DEFAULT_TTS_LANGUAGE
    takeShortPreset()
  }

  /** After a change that the user has asked for, accent and text are already right. */
  function take(draft: CloneMaterialDraft, keepsTuning: boolean): void {
    // Fills only an empty name, so one that the user typed stays.
    voiceName.value ||= draft.displayTitle
    if (keepsTuning) return
    accent.value = draft.ttsLanguage || accent.value
    write(draft.previewText || presets.value.short)
  }

  /** An example stays one, and follows the accent from then on. */
  function write(text: string): void {
    previewText.value = text
    // The first match wins, so when all three presets are the same text, short becomes active. A
    // text of the user's own leaves activePreset as it was.
    const preset = PRESET_KEYS.find((key) => presets.value[key].trim() === previewText.value.trim())
    presetMode.value = preset ? 'preset' : 'custom'
    if (preset) activePreset.value = preset
  }

  return {
    voiceName,
    accent,
    previewText,
    presetMode,
    activePreset,
    presets,
    accentOptions: computed(() => options.value?.languageOptions ?? []),
    maxLength: computed(() => options.value?.previewTextMaxLength ?? 100),
    previewLimit: computed(() => options.value?.previewGenerationLimit ?? 5),
    setOptions(loaded: TtsEditorOptions): void {
      options.value = loaded
      // Late options don't overwrite a text that is already there.
      if (!previewText.value) takeShortPreset()
    },
    reset,
    take,
    restore(kept: SpokenPreview): void {
      accent.value = kept.accent
      write(kept.previewText)
    },
  }
}

export type PreviewTuning = ReturnType<typeof usePreviewTuning>

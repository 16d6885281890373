/*
 * Loads one voice by its id, lets its name, speed and accent be edited, and saves what its kind
 * allows. load fills values and keeps the same start in before, and canSave compares the two. The
 * kind and the accents on offer are computed from voice and options, so load sets those before it
 * works out the starting values. Errors in loading and saving are shown as text, not thrown.
 */
import { computed, onMounted, reactive, ref, shallowRef } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import {
  DEFAULT_TTS_LANGUAGE,
  voiceTitle,
  type TtsEditorOptions,
  type TtsVoice,
} from '../catalogue/tts-voice'
import { ttsVoiceErrorText } from '../catalogue/tts-voice-error-text'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { askVoiceName } from './ask-voice-name'
import {
  buildVoiceEditPatch,
  canSaveVoiceEdit,
  isMinimaxOfficialVoice,
  isOfficialVoice,
  nearestSpeedOption,
  pickLanguageOption,
  voiceAccentOptions,
  type VoiceEditKind,
  type VoiceEditValues,
} from './voice-edit'

export function useVoiceEdit(voiceId: string) {
  const catalogue = useTtsVoices()
  const { goBack } = useShellNavigation()

  const isLoading = ref(true)
  const isSaving = ref(false)
  const loadError = ref('')
  const saveError = ref('')
  const options = shallowRef<TtsEditorOptions | null>(null)
  const voice = shallowRef<TtsVoice | null>(null)
  // Null until a load succeeds, which also keeps canSave false until then.
  const before = shallowRef<VoiceEditValues | null>(null)
  const values = reactive<VoiceEditValues>({
    displayTitle: '',
    ttsSpeed: 1,
    ttsLanguage: DEFAULT_TTS_LANGUAGE,
  })

  const kind = computed<VoiceEditKind>(() => {
    const isMinimax = voice.value !== null && isMinimaxOfficialVoice(voice.value)
    // Checked first, so an official voice is never treated as one's own. An own voice without
    // loaded options can only be renamed.
    if (voice.value && isOfficialVoice(voice.value)) return { mode: 'official-speed', isMinimax }
    return { mode: options.value ? 'mine' : 'title-only', isMinimax }
  })
  const accentOptions = computed(() => {
    const all = options.value?.languageOptions ?? []
    // Only an official voice of this kind is limited to the languages it speaks; others get the
    // whole list.
    return voice.value && kind.value.isMinimax ? voiceAccentOptions(voice.value, all) : all
  })

  async function load(): Promise<void> {
    isLoading.value = true
    loadError.value = saveError.value = ''
    options.value = voice.value = before.value = null
    try {
      const [mine, official] = await Promise.all([catalogue.loadMy(), catalogue.loadOfficial()])
      // Own voices come first and win if an id is in both lists.
      const found = [...mine, ...official].find((each) => each.voiceId === voiceId)
      if (!found) throw new Error('声音不存在')
      // An own voice can still be renamed without the options, so their failure is tolerated. For
      // an official voice nothing would be left to change, so the next line gives up.
      options.value = await catalogue.loadEditorOptions().catch(() => null)
      if (!options.value && isOfficialVoice(found)) throw new Error('朗读设置暂时不可用')
      // Must come before startingValues, which reads kind and accentOptions.
      voice.value = found
      before.value = startingValues(found)
      // Copies the fields, so edits to values don't reach before.
      Object.assign(values, before.value)
    } catch (error) {
      loadError.value = ttsVoiceErrorText(error)
    } finally {
      isLoading.value = false
    }
  }

  /** A stored value that is no longer offered gives way to the nearest that is. */
  function startingValues(found: TtsVoice): VoiceEditValues {
    const { speedOptions = [], defaults = {} } = options.value ?? {}
    const { ttsSpeed: usualSpeed = 1, ttsLanguage: usualLanguage = DEFAULT_TTS_LANGUAGE } = defaults
    const ttsLanguage = found.ttsLanguage || usualLanguage
    // Where the accent can't be chosen, the stored one is kept as it is. With no options,
    // pickLanguageOption would replace it with the usual language.
    const hasChoice = kind.value.mode === 'mine' || kind.value.isMinimax
    return {
      displayTitle: voiceTitle(found),
      ttsSpeed: nearestSpeedOption(found.ttsSpeed ?? usualSpeed, speedOptions, usualSpeed),
      ttsLanguage: hasChoice
        ? pickLanguageOption(ttsLanguage, accentOptions.value, usualLanguage)
        : ttsLanguage,
    }
  }

  async function rename(): Promise<void> {
    // A name of spaces alone gives way to the stored title as the suggestion.
    const name = await askVoiceName(values.displayTitle.trim() || voice.value?.displayTitle || '', '确定')
    if (!name) return
    // Changes only the form; nothing is sent until save.
    values.displayTitle = name
    saveError.value = ''
  }

  const canSave = computed(() => canSaveVoiceEdit(before.value, values, kind.value))

  async function save(): Promise<void> {
    if (!canSave.value || isSaving.value) return
    isSaving.value = true
    saveError.value = ''
    // Taken before the request, so that a user who has moved on meanwhile isn't sent back from
    // another page.
    const isStillHere = rememberPlace()
    const { updateMyTtsVoice, updateOfficialTtsVoiceMySpeed } = catalogue
    const update = kind.value.mode === 'official-speed' ? updateOfficialTtsVoiceMySpeed : updateMyTtsVoice
    try {
      await update(voiceId, buildVoiceEditPatch(values, kind.value))
      if (isStillHere()) goBack()
    } catch (error) {
      saveError.value = ttsVoiceErrorText(error)
    } finally {
      isSaving.value = false
    }
  }

  // load is also returned, so it can be run again after a failure.
  onMounted(load)

  return {
    isLoading,
    isSaving,
    loadError,
    saveError,
    kind,
    values,
    speedOptions: computed(() => options.value?.speedOptions ?? []),
    accentOptions,
    canSave,
    load,
    rename,
    save,
  }
}

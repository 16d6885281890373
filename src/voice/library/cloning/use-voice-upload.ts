/*
 * Joins sample, recording, tuning and draft into the state of one page. A picked or recorded file
 * goes through source, clone makes a draft from the prepared material, and a saved voice is handed
 * back to the route that asked for it. The parts share error and playing, and the phase of source
 * keeps recording and cloning from starting during other work. After mounting, the options are
 * loaded first and then what was kept.
 */
import { computed, onMounted, onScopeDispose, ref } from 'vue'
import { showVoiceCardInsufficientBanner } from '@/core/notices/global-action-banner'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { TtsVoice } from '../catalogue/tts-voice'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { stopVoicePreview, toggleVoicePreview } from '../voice-preview-playback'
import { cloneDraftErrorText, isCloneMaterialMissingError, isVoiceCardShortage } from './clone-errors'
import { requireVoiceCard } from './require-voice-card'
import { useCloneDraft } from './use-clone-draft'
import { useCloneSource } from './use-clone-source'
import { useKeptClone } from './use-kept-clone'
import { usePreviewTuning } from './use-preview-tuning'
import { useVoiceRecording } from './use-voice-recording'

/** From a sample to a voice of one's own. */
export function useVoiceUpload(returnRouteKey: () => string | undefined) {
  const { createMyCloneMaterialDraftFromPrepared, loadEditorOptions } = useTtsVoices()
  const { goBack, patchRouteProps } = useShellNavigation()
  const error = ref('')
  const playing = ref('')
  const tuning = usePreviewTuning()
  const options = useLoad(async () => tuning.setOptions(await loadEditorOptions()), { isLazy: true })
  let isLeft = false

  function hush(): void {
    stopVoicePreview()
    playing.value = ''
  }

  // startOver uses draft, which is declared further down; that works because it runs only when a
  // file arrives or on reset.
  const source = useCloneSource({ onNewFile: startOver, hush, say: showCwGlobalToast })
  const draft = useCloneDraft({
    tuning,
    error,
    playing,
    // A function, so the draft reads the sample of the moment and not the one from setup.
    source: () => ({ material: source.material.value, file: source.file.value }),
    onSaved: handBack,
  })
  const recording = useVoiceRecording({
    error,
    isPageBusy: () => source.phase.value !== 'idle',
    onBegin: hush,
    onRecorded: (file) => void source.importFile(file),
  })

  function startOver(): void {
    error.value = ''
    draft.forget()
    tuning.reset()
  }

  function handBack({ voiceId }: TtsVoice, isInFront: boolean): void {
    const routeKey = returnRouteKey()
    if (routeKey) {
      patchRouteProps(routeKey, {
        voiceUploadRefreshToken: Date.now(),
        activeVoiceTab: 'mine',
        selectedVoiceId: voiceId,
      })
    }
    // Going back when another page is in front would take that one away. The route above is
    // patched in either case.
    if (!isLeft && isInFront) goBack()
  }

  const canClone = computed(
    () => source.material.value !== null && source.phase.value === 'idle' && !recording.isRecording.value,
  )

  async function clone(): Promise<void> {
    const { material, file } = source
    const prepared = material.value
    if (!prepared || !canClone.value) return
    error.value = ''
    try {
      await source.create(async () => {
        // Asked inside create, so the phase already blocks a second start. Without a card no draft
        // is made and no error is shown.
        if (!(await requireVoiceCard())) return
        // A sample brought back from storage has no file, so undefined is passed.
        const options = { file: file.value ?? undefined, reduceNoise: true }
        const made = await createMyCloneMaterialDraftFromPrepared(prepared, options)
        // A draft that is finished after the page has gone is not taken up.
        if (!isLeft) draft.begin(made)
      })
    } catch (failure) {
      if (isVoiceCardShortage(failure)) showVoiceCardInsufficientBanner()
      else error.value = cloneDraftErrorText(failure)
    }
  }

  const kept = useKeptClone({ source, draft, tuning })
  onMounted(async () => {
    // Before restore, so that kept texts are compared with the loaded presets and win over the
    // short one that setOptions fills in.
    await options.load()
    if (isLeft) return
    try {
      await kept.restore()
    } catch (failure) {
      // The sample was adopted before the draft was asked for, so it stays usable when only the
      // draft fails to load.
      error.value = cloneDraftErrorText(failure)
    }
  })
  onScopeDispose(() => {
    isLeft = true
    hush()
  })

  return {
    error,
    options,
    playing,
    tuning,
    source,
    draft,
    recording,
    canClone,
    clone,
    isMaterialGone: computed(
      () => isCloneMaterialMissingError(error.value) || error.value.includes('素材已失效'),
    ),
    listenToMaterial: () =>
      toggleVoicePreview(source.localUrl.value, playing, 'voice_clone_material_preview'),
    reset(): void {
      // This leaves the sample in place, so source is cleared separately.
      startOver()
      source.forget()
    },
  }
}

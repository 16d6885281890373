/*
 * Takes a cloned voice from the server's first answer to the saved record. `begin` stores a draft
 * and polls while it is PROCESSING, with a progress curve running alongside. What an answer does
 * depends on `isRecloning`: a first clone replaces the draft at once, whereas during a change the
 * earlier draft stays until the new one has come. If polling gives up, the state is kept as
 * stalled and `askAgain` resumes it. `save` confirms the draft with the server and hands the voice
 * to `onSaved`.
 */
import { computed, onScopeDispose, ref, shallowRef, type Ref } from 'vue'
import { showVoiceCardInsufficientBanner } from '@/core/notices/global-action-banner'
import { useDialog } from '@/ui/dialog/use-dialog'
import { rememberPlace } from '@/ui/friends/friend-navigation'
import type { CloneDraftOptions, CloneMaterialDraft } from '../catalogue/clone-draft'
import type { CloneMaterial } from '../catalogue/clone-material'
import { DEFAULT_TTS_LANGUAGE, type TtsVoice } from '../catalogue/tts-voice'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { askVoiceName } from '../editor/ask-voice-name'
import { MAX_VOICE_NAME } from '../editor/voice-edit'
import { playVoicePreview, stopVoicePreview, toggleVoicePreview } from '../voice-preview-playback'
import { cloneDraftErrorText, isVoiceCardShortage } from './clone-errors'
import { useDraftPolling } from './use-draft-polling'
import type { PreviewTuning, SpokenPreview } from './use-preview-tuning'
import { useProgressCurve } from './use-progress-curve'

/**
 * Ends at 90, so the bar reaches 100 only through `finish`, when there is an answer.
 */
const CURVE = { from: 0, to: 90, durationMs: 60_000, exponent: 2.5 }
const CONTEXT = 'voice_clone_preview'

interface DraftDeps {
  tuning: PreviewTuning
  /** The page's error line. */
  error: Ref<string>
  /** Address of the clip that plays. */
  playing: Ref<string>
  source(): { material: CloneMaterial | null; file: File | null }
  /** `isInFront`: the user still looks at the page on which they saved it. */
  onSaved(voice: TtsVoice, isInFront: boolean): void
}

/** The voice in the making: waiting for it, hearing it, changing it, keeping it. */
export function useCloneDraft({ tuning, error, playing, source, onSaved }: DraftDeps) {
  const { recloneMyCloneMaterialDraft, confirmMyCloneMaterialDraft } = useTtsVoices()
  const { confirm } = useDialog()

  const draft = shallowRef<CloneMaterialDraft | null>(null)
  const progress = ref(0)
  const isRequesting = ref(false)
  const isRecloning = ref(false)
  const isSaving = ref(false)
  const curve = useProgressCurve(progress)
  const polling = useDraftPolling({
    onAnswer: takeAnswer,
    onGiveUp: stall,
  })
  /** Nobody asks for the voice any more; what was wished for it waits. */
  const stalled = shallowRef<{ wish: SpokenPreview | null } | null>(null)

  const isReady = computed(() => draft.value?.status === 'READY')
  // A limit of 0 or none in the draft falls back to the one from the tuning.
  const limit = computed(() => draft.value?.previewLimit || tuning.previewLimit.value)
  const isUsedUp = computed(() => (draft.value?.previewCount ?? 0) >= limit.value)
  const text = computed(() => tuning.previewText.value.trim())
  const isTextValid = computed(() => text.value !== '' && text.value.length <= tuning.maxLength.value)
  // Compares the choices with what the preview really speaks. A draft without a language counts as
  // the default one, and spaces around the text are no change.
  const needsAdjustment = computed(() => {
    const { ttsLanguage = '', previewText = '' } = draft.value ?? {}
    return tuning.accent.value !== (ttsLanguage || DEFAULT_TTS_LANGUAGE) || text.value !== previewText.trim()
  })
  // `isRequesting` covers just the request for a change, while `isRecloning` lasts on through the
  // polling after it.
  const isBusy = computed(() => isRequesting.value || isRecloning.value || isSaving.value)
  const canReclone = computed(() => isReady.value && !isBusy.value && !isUsedUp.value && isTextValid.value)
  // Saving sends nothing but the name, so an accent or text not yet in the preview would be lost;
  // `needsAdjustment` blocks that.
  const canSave = computed(() => {
    const { length } = tuning.voiceName.value.trim()
    return length > 0 && length <= MAX_VOICE_NAME && !isBusy.value && !needsAdjustment.value
  })

  function apply(next: CloneMaterialDraft, keepsTuning = false): void {
    // Read before the draft is replaced. Only the step into PROCESSING starts the curve, so
    // repeated answers with that status don't send it back to the start.
    const wasProcessing = draft.value?.status === 'PROCESSING'
    polling.forgive()
    stalled.value = null
    if (next.status !== 'FAILED') error.value = ''
    draft.value = next
    tuning.take(next, keepsTuning)
    if (next.status !== 'PROCESSING') finish(next.status === 'READY' ? 100 : 0)
    else if (!wasProcessing) curve.run(CURVE)
  }

  function finish(percent: number): void {
    polling.stop()
    curve.stop()
    isRecloning.value = false
    progress.value = percent
  }

  /** Until somebody asks again, the earlier preview can be heard and kept. */
  function stall(failure: unknown): void {
    error.value = cloneDraftErrorText(failure)
    const { accent, previewText } = tuning
    // Must be read before `isRecloning` is cleared below, as that flag tells whether a change was
    // being waited for. With a first clone there is no wish.
    const wish = isRecloning.value ? { accent: accent.value, previewText: previewText.value } : null
    stalled.value = { wish }
    curve.stop()
    isRecloning.value = false
    // Returns accent and text to those of the kept draft, so that `needsAdjustment` is false and
    // it can be saved.
    if (wish && draft.value) tuning.take(draft.value, false)
  }

  function askAgain(): void {
    if (!stalled.value || !draft.value || isBusy.value) return
    const { wish } = stalled.value
    stalled.value = null
    error.value = ''
    if (wish) tuning.restore(wish)
    // Decides how the coming answer is taken: with a wish as a change to the kept draft, without
    // one as a first clone.
    isRecloning.value = wish !== null
    curve.run(CURVE)
    polling.start(draft.value.draftId)
  }

  // During a change, PROCESSING and FAILED answers never reach `draft`, so its clip and text stay
  // usable. Outside a change each answer is stored as it is.
  function takeAnswer(next: CloneMaterialDraft): void {
    if (!isRecloning.value) {
      apply(next)
    } else if (next.status === 'PROCESSING') {
      if (!curve.isRunning()) curve.run(CURVE)
    } else if (next.status === 'FAILED') {
      // What could be heard before still can.
      finish(0)
      error.value = cloneDraftErrorText(next.errorMessage)
    } else applyChanged(next)
  }

  function applyChanged(next: CloneMaterialDraft): void {
    apply(next, true)
    const { previewAudioUrl, voiceId } = next
    // Not awaited, so the draft is already in place while the clip is still loading.
    if (previewAudioUrl) void playVoicePreview(previewAudioUrl, playing, CONTEXT, { voiceId })
  }

  /** The first answer for a new draft. */
  function begin(next: CloneMaterialDraft): void {
    // The draft is stored before polling starts, so the first answer finds it there.
    apply(next)
    if (next.status === 'PROCESSING') polling.start(next.draftId)
  }

  function forget(): void {
    finish(0)
    // Clearing the draft also disowns a change still being requested: `reclone` compares it after
    // its wait and drops the answer.
    draft.value = stalled.value = null
  }
  onScopeDispose(forget)

  async function listen(): Promise<void> {
    const { previewAudioUrl, voiceId } = draft.value ?? {}
    if (previewAudioUrl) await toggleVoicePreview(previewAudioUrl, playing, CONTEXT, { voiceId })
  }

  async function reclone(): Promise<void> {
    // Kept to see after the request whether the page still holds the same draft.
    const current = draft.value
    if (!current || !isReady.value || isBusy.value) return
    if (isUsedUp.value) return void (error.value = '试听次数已用完')
    if (!isTextValid.value) return void (error.value = '试听文案须为 1-100 个字')
    error.value = ''
    stalled.value = null
    // Both are set before the request goes out, which makes `isBusy` true and turns away a second
    // click.
    isRecloning.value = isRequesting.value = true
    curve.run(CURVE)
    stopVoicePreview()
    playing.value = ''
    const { material, file } = source()
    const options: CloneDraftOptions = {
      file: file ?? undefined,
      reduceNoise: true,
      ttsLanguage: tuning.accent.value,
      previewText: text.value,
    }
    try {
      const next = await recloneMyCloneMaterialDraft(current.draftId, {
        ...options,
        material: material ?? undefined,
      })
      if (draft.value !== current) return
      // A PROCESSING answer only starts the polling and is not stored, since the earlier preview
      // is still the one on offer.
      if (next.status === 'PROCESSING') polling.start(next.draftId)
      else applyChanged(next)
    } catch (failure) {
      if (draft.value !== current) return
      finish(100)
      error.value = cloneDraftErrorText(failure)
    } finally {
      isRequesting.value = false
    }
  }

  async function rename(): Promise<void> {
    // Allowed while a change is being polled for, because the name is no part of the preview.
    if (!draft.value || isRequesting.value || isSaving.value) return
    const name = await askVoiceName(tuning.voiceName.value.trim() || draft.value.displayTitle, '保存')
    if (!name) return
    tuning.voiceName.value = name
    error.value = ''
  }

  async function save(): Promise<void> {
    if (!draft.value || !canSave.value) return
    const isSure = await confirm({
      title: '确认保存声音？',
      message: '将消耗 1 张音色卡，声音会添加至「我的素材」。',
      confirmText: '确定',
      cancelText: '取消',
    })
    // Checked again because the draft may have been forgotten, or another save begun, while the
    // dialog was open.
    if (!isSure || !draft.value || isSaving.value) return
    error.value = ''
    isSaving.value = true
    const displayTitle = tuning.voiceName.value.trim()
    // Taken before the request and asked after it, to learn whether the user has left the page
    // meanwhile.
    const isStillHere = rememberPlace()
    try {
      const voice = await confirmMyCloneMaterialDraft(draft.value.draftId, { displayTitle })
      onSaved(voice, isStillHere())
    } catch (failure) {
      // A shortage gets the banner alone; other failures go to the error line. In both cases the
      // draft stays, so saving can be tried again.
      if (isVoiceCardShortage(failure)) showVoiceCardInsufficientBanner()
      else error.value = cloneDraftErrorText(failure, '保存失败，请重试')
    } finally {
      isSaving.value = false
    }
  }

  return {
    draft,
    progress,
    limit,
    isReady,
    isUsedUp,
    isRequesting,
    isRecloning,
    isSaving,
    isBusy,
    needsAdjustment,
    canReclone,
    canSave,
    hasStalled: computed(() => stalled.value !== null),
    askAgain,
    begin,
    forget,
    listen,
    reclone,
    rename,
    save,
  }
}

export type CloneDraft = ReturnType<typeof useCloneDraft>

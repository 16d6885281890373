/*
 * Takes one sample from the user's choice to prepared material, and lends its phase and progress
 * bar to the later making of the voice. Pickers go through pick, which starts only from idle, and
 * reach importFile, where the file is checked, uploaded and prepared. forget clears the sample,
 * while rest ends only the running phase. After the scope is disposed, isLeft keeps the results of
 * a late import from being stored or reported.
 */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { pickVoiceAudioFile, pickVoiceCloneAudio } from '@/ui/media/pick-voice-media'
import type { CloneMaterial } from '../catalogue/clone-material'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { MAX_AUDIO_BYTES, MAX_VIDEO_BYTES, validateCloneMaterialFile } from './check-clone-file'
import { cloneMaterialErrorText } from './clone-errors'
import { useProgressCurve } from './use-progress-curve'

export type ClonePhase = 'idle' | 'importing' | 'uploading' | 'extracting' | 'creating'

/**
 * The first three ranges join, so the bar doesn't jump where one phase hands over to the next. Six
 * seconds into importing it stands at 6 + 0.75 × 16 = 18. No curve reaches 100; that is set when
 * the work is really done.
 */
const CURVES = {
  importing: { from: 6, to: 22, durationMs: 12_000, exponent: 2 },
  uploading: { from: 22, to: 60, durationMs: 22_000, exponent: 2.2 },
  extracting: { from: 60, to: 85, durationMs: 20_000, exponent: 2 },
  creating: { from: 86, to: 92, durationMs: 60_000, exponent: 2.5 },
}

/** The recording that a voice is made from: picked or recorded, uploaded, prepared. */
export function useCloneSource({
  onNewFile,
  hush,
  say,
}: {
  /** Everything that came of the one before is forgotten. */
  onNewFile(): void
  hush(): void
  say(text: string): void
}) {
  const { uploadCloneMaterial, prepareCloneMaterialForDraft } = useTtsVoices()
  const file = shallowRef<File | null>(null)
  const localUrl = ref('')
  const material = shallowRef<CloneMaterial | null>(null)
  const phase = ref<ClonePhase>('idle')
  const progress = ref(0)
  const isReplacing = ref(false)
  const curve = useProgressCurve(progress, { rises: true })
  let isLeft = false

  onScopeDispose(() => {
    isLeft = true
    dropFile()
  })

  // An object URL keeps its file in memory until it is revoked, so it goes before the reference to
  // it is cleared.
  function dropFile(): void {
    if (localUrl.value) URL.revokeObjectURL(localUrl.value)
    localUrl.value = ''
    file.value = null
  }

  function enter(next: Exclude<ClonePhase, 'idle'>): void {
    phase.value = next
    curve.run(CURVES[next])
  }

  // Leaves progress alone, so a bar that has reached 100 stays there after the phase ends.
  function rest(): void {
    curve.stop()
    phase.value = 'idle'
    isReplacing.value = false
  }

  function forget(): void {
    rest()
    hush()
    dropFile()
    material.value = null
    progress.value = 0
  }

  function replace(): void {
    // Read before forget, which empties material and, through rest, also clears isReplacing. That
    // is why the flag is set last.
    const hadMaterial = material.value !== null
    if (hadMaterial) forget()
    isReplacing.value = hadMaterial
  }

  async function importFile(picked: File): Promise<void> {
    // The forget below clears the flag, so it is remembered here and put back once the file has
    // passed the check.
    const wasReplacing = isReplacing.value
    onNewFile()
    forget()
    const refusal = validateCloneMaterialFile(picked)
    if (refusal) return say(refusal)
    isReplacing.value = wasReplacing
    file.value = picked
    localUrl.value = URL.createObjectURL(picked)
    try {
      enter('uploading')
      const uploaded = await uploadCloneMaterial(picked)
      if (isLeft) return
      progress.value = Math.max(progress.value, CURVES.uploading.to)
      enter('extracting')
      const prepared = await prepareCloneMaterialForDraft(uploaded)
      if (isLeft) return
      material.value = prepared
      progress.value = 100
    } catch (error) {
      if (!isLeft) say(cloneMaterialErrorText(error, picked))
    } finally {
      rest()
    }
  }

  async function pick(choose: () => Promise<File | null>): Promise<void> {
    if (phase.value !== 'idle') return
    try {
      const picked = await choose()
      if (isLeft) return
      // A picker may have entered importing and still bring no file, so rest has to end that
      // phase.
      if (picked) await importFile(picked)
      else rest()
    } catch (error) {
      rest()
      if (!isLeft) say(cloneMaterialErrorText(error))
    }
  }

  return {
    file,
    localUrl,
    material,
    phase,
    progress,
    isReplacing,
    isImporting: computed(() => phase.value !== 'idle' && phase.value !== 'creating'),
    isCloning: computed(() => phase.value === 'creating'),
    forget,
    importFile,
    /** One that was prepared before; the file itself is gone. */
    adopt(prepared: CloneMaterial): void {
      material.value = prepared
    },
    pickAudio: () =>
      pick(async () => {
        const options = { maxBytes: MAX_AUDIO_BYTES, tooLargeError: 'voice_audio_too_large' }
        const picked = await pickVoiceAudioFile(options)
        // Whoever picks nothing keeps what is there.
        if (picked) replace()
        return picked
      }),
    pickVideo: () =>
      pick(() =>
        pickVoiceCloneAudio({
          maxBytes: MAX_VIDEO_BYTES,
          tooLargeError: 'video_too_large',
          onImportStart() {
            // replace comes first, because its forget would stop the curve and set the phase back
            // to idle.
            replace()
            enter('importing')
          },
        }),
      ),
    /** Shows `work` as the making of the voice. */
    async create(work: () => Promise<void>): Promise<void> {
      // The curve never lowers the bar. Left at 100 by the import, it would stay there instead of
      // starting at 86.
      progress.value = 0
      enter('creating')
      // On failure the phase still ends, the error passes to the caller and the bar doesn't get to
      // 100.
      await work().finally(rest)
      progress.value = 100
    },
  }
}

export type CloneSource = ReturnType<typeof useCloneSource>

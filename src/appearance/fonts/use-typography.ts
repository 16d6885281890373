/*
 * Keeps a form of size step and font in step with what is stored for the acting identity. A load
 * refreshes the catalog, reads the identity's values, fills the form and then fetches the font in
 * the background. A choice changes the form first, then puts a full record in `chosen`, which the
 * autosave sends after a short pause. Asynchronous work notes `round` when it begins and compares
 * it afterwards, so a result from before a switch, a restore or the unmount does not touch the
 * page.
 */
import { computed, onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useTheme } from '@/core/root/shell-profile'
import { useThemeLibrary } from '@/core/root/use-theme-library'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { createAutosave } from '../autosave'
import { findUiFont, isLegacyFont, listUiFontChoices, type UiFont } from '../data/font-catalog'
import { normalizeFontSizeStep, type FontSizeStep } from '../data/font-sizes'
import { isUiFontReady, loadUiFont, refreshUiFontCatalog } from '../data/ui-fonts'
import { useDownloadProgress } from './use-download-progress'

const SIZE = 'system.font.size.body'
const FONT = 'system.font.family'
const GROUP = 'shell.typography'
const SAVE_AFTER_MS = 280
const DOWNLOAD_FAILED = '字体加载失败，请稍后重试'

/** Size and font of the whole phone, for the identity that the user acts as. */
export function useTypography() {
  const library = useThemeLibrary()
  const { getSlot } = useTheme()
  const { characterId } = useEffectiveMask()
  const download = useDownloadProgress()
  const form = reactive<{ step: FontSizeStep; fontId: string }>({ step: 'standard', fontId: 'default' })
  const fonts = shallowRef<UiFont[]>(listUiFontChoices())
  const errorText = ref('')
  /** Rises when the page begins anew: for another identity, or with the theme's own values. */
  let round = 0

  /** What the identity chose, else what the theme says. */
  function fill(values: Readonly<Record<string, string>> = {}): void {
    // An empty string counts as no choice here, so the theme's value is taken for it too.
    const valueOf = (slotKey: string) => values[slotKey] || getSlot(slotKey)
    const fontId = valueOf(FONT)?.trim() ?? ''
    form.step = normalizeFontSizeStep(valueOf(SIZE)) ?? 'standard'
    // A legacy, unknown or disabled font shows as 'default', because only an enabled catalog font
    // can be picked here.
    form.fontId = !isLegacyFont(fontId) && findUiFont(fontId)?.enabled ? fontId : 'default'
  }

  /** False when the font can't be had. Nothing to tell when the page has begun anew. */
  async function fetchFont(fontId: string, begun: number): Promise<boolean | null> {
    download.start(fontId)
    const isThere = await loadUiFont(fontId).catch(() => false)
    // By now the ring may belong to a newer download, so a stale one must neither finish nor stop
    // it.
    if (begun !== round) return null
    if (isThere) download.finish()
    else download.stop()
    return isThere
  }

  async function fetchChosenFont(begun: number): Promise<void> {
    // Only false is a failure; null means a newer round began, and its page must not get this
    // error.
    if (!isUiFontReady(form.fontId) && (await fetchFont(form.fontId, begun)) === false) {
      errorText.value = DOWNLOAD_FAILED
    }
  }

  const stored = useLoad(
    async (signal) => {
      // Round and identity are taken before the first await, so the whole load works for one
      // identity even if it changes meanwhile.
      const begun = ++round
      const identity = characterId.value
      download.stop()
      errorText.value = ''
      await refreshUiFontCatalog()
      const own = identity ? (await library.getAppearancePreference(GROUP, identity)).values : {}
      // Without this, a slow answer for the former identity would overwrite the form of the new
      // one.
      if (signal.aborted) return form
      fonts.value = listUiFontChoices()
      fill(own)
      // Not awaited: the page appears with its values while the font file is still on its way.
      void fetchChosenFont(begun)
      return form
    },
    { of: () => characterId.value },
  )

  /** What is to be saved next, and for whom. */
  let chosen: { characterId: string; values: Record<string, string> } | null = null
  const autosave = createAutosave(save, SAVE_AFTER_MS)

  async function save(): Promise<void> {
    const begun = round
    if (!chosen) return
    try {
      await library.setAppearancePreference(GROUP, chosen)
      if (begun === round) errorText.value = ''
    } catch (error) {
      const text = errorSentence(error, '保存失败，请重试')
      // Otherwise the page that would say so is gone, or shows somebody else's choice.
      if (begun === round) errorText.value = text
      else showCwGlobalToast(text)
    }
  }

  function changed(): void {
    if (!characterId.value) return
    // The identity is fixed at the moment of choosing, so a save that runs after a switch still
    // goes to the right one. Both slots are sent each time, whichever of them changed.
    chosen = { characterId: characterId.value, values: { [SIZE]: form.step, [FONT]: form.fontId } }
    autosave.schedule()
  }

  function chooseStep(step: FontSizeStep): void {
    if (step === form.step) return
    form.step = step
    changed()
  }

  async function chooseFont(fontId: string): Promise<void> {
    const needsDownload = !isUiFontReady(fontId)
    // One download at a time. The current font may be picked again while it isn't ready, which
    // tries its download anew.
    if (download.id.value || (fontId === form.fontId && !needsDownload)) return
    if (needsDownload) {
      const isThere = await fetchFont(fontId, round)
      if (isThere === false) errorText.value = DOWNLOAD_FAILED
      // Failed and outdated downloads both end here, and the form keeps the font it had.
      if (!isThere) return
    }
    form.fontId = fontId
    errorText.value = ''
    changed()
  }

  /** The theme decides again. */
  async function restore(): Promise<void> {
    if (download.id.value || !characterId.value) return
    // Raising the round makes earlier work stale: a save begun before it reports failure by toast,
    // not on the page.
    const begun = ++round
    errorText.value = ''
    chosen = { characterId: characterId.value, values: {} }
    await autosave.saveNow()
    // What was chosen since then holds.
    if (begun === round && !autosave.isPending()) fill()
  }

  // The set behind isUiFontReady is not reactive, so without reading the download's id this would
  // keep its first answer.
  const isReady = computed(() => {
    void download.id.value // its end makes a font ready
    return isUiFontReady(form.fontId)
  })

  const savePending = () => void (autosave.isPending() && autosave.saveNow())
  // Runs inside the change itself; in a later flush a choice for the new identity could already
  // have replaced `chosen`.
  watch(characterId, savePending, { flush: 'sync' })
  onBeforeUnmount(() => {
    savePending()
    // From here on a font fetch leaves the ring alone, and a save begun earlier tells its failure
    // by toast.
    round += 1
  })

  return {
    stored,
    form,
    fonts,
    errorText,
    download,
    isReady,
    chooseStep,
    chooseFont,
    restore,
  }
}

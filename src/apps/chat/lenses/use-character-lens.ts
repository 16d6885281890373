/*
 * Loads the lenses of one character, keeps the user's tentative choice among them and sends it to
 * the server on confirmation. A watcher on the open state and the character id starts the work: it
 * takes prepared settings if there are some, then loads fresh ones. The options, the chosen option
 * and the key in use are computed from the settings and the selection, so they follow whenever an
 * answer, a new lens or a deletion replaces the settings. A running load number tells a current
 * answer from one that a later load has overtaken.
 */
import { computed, readonly, ref, shallowRef, watch } from 'vue'
import type { ImageLensSettings, UserImageLens } from '@/characters/data/image-lenses'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  indexOfLensOrDefault,
  lensGridOptions,
  lensKey,
  lensSelectionValue,
  selectedLensDisplayName,
  selectedLensKey,
} from './lens-options'

export interface CharacterLensOptions {
  isOpen: () => boolean
  characterId: () => string
  /** Settings that the opener has loaded already. */
  preparedView: () => ImageLensSettings | null
  /**
   * Told the name after a load, a confirmed change and a deletion, not when a lens is merely
   * tapped.
   */
  onActiveName: (name: string) => void
  close: () => void
}

/** The lenses that a character's photos can be taken with, and the choice of one. */
export function useCharacterLens({
  isOpen,
  characterId,
  preparedView,
  onActiveName,
  close,
}: CharacterLensOptions) {
  const rest = useCharactersRest()
  // Shallow, so it reacts to a new object and not to changes inside one; onCreated and onDeleted
  // must therefore pass on a copy.
  const settings = shallowRef<ImageLensSettings | null>(null)
  // Key of the chosen option, such as official:film or user:two. It may differ from appliedKey
  // until confirm succeeds.
  const selection = ref('')
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const isApplying = ref(false)
  const errorText = ref('')
  let loadNumber = 0

  const options = computed(() => (settings.value ? lensGridOptions(settings.value) : []))
  const selected = computed(() => options.value.find(({ key }) => key === selection.value))
  /** The lens that photos are taken with now. */
  const appliedKey = computed(() => {
    const key = settings.value && selectedLensKey(settings.value)
    // Without an explicit choice the official lens marked as default counts, then the first
    // official one, and with none at all the key is empty.
    if (key) return key
    const official = options.value.filter(({ kind }) => kind === 'official')
    return (official.find(({ isDefault }) => isDefault) ?? official[0])?.key ?? ''
  })

  function selectApplied(): void {
    const at = indexOfLensOrDefault(options.value, appliedKey.value)
    // An index of -1 becomes 0, so the first option is taken; with no options the selection is
    // empty.
    selection.value = options.value[Math.max(0, at)]?.key ?? ''
  }

  function show(next: ImageLensSettings): void {
    settings.value = next
    // selected is computed anew from the settings just set, so a choice that still exists stays,
    // and one that has vanished falls back to the lens in use.
    if (!selected.value) selectApplied()
  }

  async function load(): Promise<void> {
    const id = characterId().trim()
    // Raised before the id is checked, so that losing the character also makes a running request
    // stale.
    const mine = ++loadNumber
    errorText.value = ''
    hasFailed.value = !id
    isLoading.value = Boolean(id)
    if (!id) return
    try {
      const answer = await rest.getCharacterImageLens(id)
      if (mine !== loadNumber || !isOpen()) return
      // Another lens that was tapped meanwhile stays chosen.
      const follows = !settings.value || selection.value === appliedKey.value
      // follows has to be read before this call, which replaces the settings that appliedKey comes
      // from. If film was both in use and chosen and the answer says day, the choice moves to day;
      // if user:one had been tapped, it stays as long as it is listed.
      show(answer)
      if (follows) selectApplied()
      onActiveName(selectedLensDisplayName(answer))
    } catch {
      // With lenses on screen a failed reload stays silent, since hasFailed would block confirm.
      if (mine === loadNumber) hasFailed.value = options.value.length === 0
    } finally {
      if (mine === loadNumber) isLoading.value = false
    }
  }

  async function confirm(): Promise<void> {
    const option = selected.value
    const id = characterId().trim()
    if (!option || !id || isApplying.value || hasFailed.value) return
    if (option.key === appliedKey.value) {
      close()
      return
    }
    isApplying.value = true
    errorText.value = ''
    // A load that starts while the request runs, for instance on reopening, makes the numbers
    // differ. The answer or error then changes neither the newer settings nor their error text.
    const loadedAs = loadNumber
    try {
      const { lensId } = lensSelectionValue({ ...option, source: option.kind })
      const answer = await rest.setCharacterImageLens(id, lensId)
      // The answer belongs to the character that was asked for, so its name isn't reported once
      // another one is shown; finally still resets isApplying.
      if (id !== characterId().trim()) return
      onActiveName(selectedLensDisplayName(answer))
      if (loadedAs === loadNumber && isOpen()) {
        show(answer)
        close()
      }
      showCwGlobalToast('下一张图片将使用新的镜头', undefined, { layer: 'above-preview' })
    } catch {
      if (loadedAs === loadNumber) errorText.value = '使用失败，请重试'
    } finally {
      isApplying.value = false
    }
  }

  /** A new lens is chosen, and in use only once that is confirmed. */
  function onCreated(lens: UserImageLens): void {
    if (!settings.value) return
    const { userLenses } = settings.value
    const isKnown = userLenses.some(({ id }) => id === lens.id)
    // A lens whose id is listed already isn't added again, but it is still chosen below.
    show({ ...settings.value, userLenses: isKnown ? userLenses : [...userLenses, lens] })
    selection.value = lensKey('user', lens.id)
  }

  /** A character that used it falls back to the default lens, as on the server. */
  function onDeleted(lensId: string): void {
    if (!settings.value) return
    const { userLenses, selectedUserLensId } = settings.value
    show({
      ...settings.value,
      userLenses: userLenses.filter(({ id }) => id !== lensId),
      selectedUserLensId: selectedUserLensId === lensId ? null : selectedUserLensId,
    })
    onActiveName(selectedLensDisplayName(settings.value))
  }

  watch(
    [isOpen, characterId],
    ([open, id], [, before]) => {
      // On the first, immediate run before is undefined and nothing is cleared. A new character
      // clears the state even while the page is closed, so it can't open with the other one's
      // lenses.
      if (before !== undefined && id !== before) {
        settings.value = null
        selection.value = ''
      }
      if (!open) return
      const prepared = preparedView()
      if (!settings.value && prepared) settings.value = prepared
      // Reopening drops a tap that wasn't confirmed.
      selectApplied()
      void load()
    },
    { immediate: true },
  )
  watch(preparedView, (prepared) => {
    // Prepared settings that arrive late are of use only while no load has answered yet.
    if (isOpen() && !settings.value && prepared) show(prepared)
  })

  return {
    settings: readonly(settings),
    selection,
    options,
    isLoading: readonly(isLoading),
    hasFailed: readonly(hasFailed),
    isApplying: readonly(isApplying),
    errorText: readonly(errorText),
    canConfirm: computed(() => Boolean(selected.value) && !isApplying.value && !hasFailed.value),
    load,
    confirm,
    onCreated,
    onDeleted,
  }
}

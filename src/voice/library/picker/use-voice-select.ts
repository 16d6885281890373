/*
 * Runs the voice selection screen by joining the catalogue, the official filter, the choice with
 * its preview, and the commit to the opening page. The first load fills both lists and may pick
 * the tab; watchers then drop a new choice that the filter or the language rule doesn't allow.
 * `confirm` judges the selected voice and commits it, stops at a refusal, or sets `otherLanguage`,
 * which stays until `takeLanguage` or `keepLanguage` settles the question.
 */
import { computed, onMounted, ref, watch } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { voiceSourceOf } from '@/ui/chat/voice-selection-commits'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { errorWords } from '../catalogue/tts-voice-error-text'
import { useTtsVoices } from '../catalogue/use-tts-voices'
import { requireVoiceCard } from '../cloning/require-voice-card'
import { selectedVoiceMatchesFilter } from '../official-filter'
import { useOfficialFilter } from './use-official-filter'
import { useVoiceChoice } from './use-voice-choice'
import { useVoiceCommit } from './use-voice-commit'

export type VoiceTab = 'official' | 'mine'

export interface VoiceSelectProps {
  /** Of the page that gets the choice. */
  parentRouteKey?: string
  selectedVoiceId?: string | null
  commonLanguage?: string
  characterGender?: string
  /** The app in which further pages open. */
  routeAppId?: string
  voiceSetupOwnerId?: string | null
  activeVoiceTab?: VoiceTab
}

export function useVoiceSelect(props: Readonly<VoiceSelectProps>) {
  const catalogue = useTtsVoices()
  const { officialVoices, myVoices, editorOptions, officialLoading, myLoading } = catalogue
  const { goBack, openPage, patchRouteProps, routeStack } = useShellNavigation()
  const routeKey = useRouteFrameKey()

  const tab = ref<VoiceTab>(props.activeVoiceTab ?? 'official')
  const loadError = ref('')
  /** From then on the page doesn't choose it. */
  let isTabChosen = props.activeVoiceTab !== undefined
  const isFirstLoadDone = ref(false)
  const isFilterOpen = ref(false)
  const isChecking = ref(false)
  const isCheckingCard = ref(false)
  /** What the chosen voice speaks, while the user is asked about it. */
  const otherLanguage = ref('')
  const newLanguage = ref('')
  // A language accepted on this screen outranks the prop, so the filter and the checks use it
  // without waiting for the prop to change.
  const language = computed(() => newLanguage.value || (props.commonLanguage ?? ''))

  const choice = useVoiceChoice(
    () => props.selectedVoiceId,
    () => language.value,
  )
  const { selectedId, hush } = choice
  const officialFilter = useOfficialFilter(
    () => ({ gender: props.characterGender ?? '', commonLanguage: language.value }),
    () => isFirstLoadDone.value && !officialLoading.value,
  )
  const openerKey = computed(() => props.parentRouteKey?.trim() ?? '')
  const { isCommitting, commitVoice, commitLanguage } = useVoiceCommit(() => ({
    routeKey: openerKey.value,
    ownerId: props.voiceSetupOwnerId,
  }))
  const isBusy = computed(() => isChecking.value || isCommitting.value)
  const isLoading = computed(() => (tab.value === 'mine' ? myLoading : officialLoading).value)

  async function load(isFresh = false): Promise<void> {
    loadError.value = ''
    const { loadOfficial, loadMy, loadEditorOptions } = catalogue
    try {
      // Its failure is swallowed because the lists can be shown without the options; a failure of
      // either list ends in `loadError`.
      const options = loadEditorOptions(isFresh).catch(() => null)
      await Promise.all([loadOfficial(isFresh), loadMy(isFresh), options])
      // Both lists are needed to tell where the selected voice belongs. After a failed load the
      // tab is still open to choice, so a reload can settle it.
      if (!isTabChosen) tab.value = voiceSourceOf(selectedId.value, officialVoices.value, myVoices.value)
      isTabChosen = true
    } catch (error) {
      loadError.value = errorWords(error)
    } finally {
      // Set after a failure too, since otherwise the list would never count as ready and the error
      // would stay behind the first load.
      isFirstLoadDone.value = true
    }
  }

  async function openTab(next: VoiceTab): Promise<void> {
    hush()
    isTabChosen = true
    tab.value = next
    loadError.value = ''
    try {
      await (next === 'mine' ? catalogue.loadMy() : catalogue.loadOfficial())
    } catch (error) {
      // A failure that arrives after the user has moved to the other tab isn't shown there.
      if (tab.value === next) loadError.value = errorWords(error)
    }
  }

  onMounted(() => load())

  /** The voice that the character has stays marked, whatever became of its language. */
  const isOwnChoice = () => selectedId.value !== null && selectedId.value !== props.selectedVoiceId
  // The language rule needs the options as well as the voices, so the check waits until both are
  // in, whichever comes last.
  watch([() => editorOptions.value !== null, isFirstLoadDone], ([hasOptions, isDone]) => {
    if (hasOptions && isDone && isOwnChoice() && choice.isRefused(selectedId.value ?? '')) choice.clear()
  })
  // A filter that hides the newly chosen voice also drops it, so nothing unseen gets confirmed.
  // The user's own voices aren't in this list and count as matching.
  watch([officialFilter.filter, officialVoices], ([filter, voices]) => {
    if (isOwnChoice() && !selectedVoiceMatchesFilter(selectedId.value, voices, filter)) choice.clear()
  })

  /** A voice that has just been made is told through this page's own entry. */
  const ownEntry = () => routeStack.value.find((entry) => entry.routeKey === routeKey)?.props
  watch(
    () => Number(ownEntry()?.voiceUploadRefreshToken) || 0,
    (token) => {
      // Resetting the token below triggers this watcher again, and the zero ends it here.
      if (!token) return
      // Set before the load, which would otherwise pick the tab by itself.
      isTabChosen = true
      tab.value = 'mine'
      const made = ownEntry()?.selectedVoiceId
      if (typeof made === 'string') selectedId.value = made
      patchRouteProps(routeKey, { voiceUploadRefreshToken: 0 })
      // The load is fresh because lists loaded earlier can't contain the new voice.
      void load(true)
    },
    { immediate: true },
  )

  async function confirm(): Promise<void> {
    // An open language question blocks a second confirm until it is answered.
    if (!openerKey.value || isBusy.value || otherLanguage.value) return
    isFilterOpen.value = false
    hush()
    const voiceId = selectedId.value
    // No selection is a valid choice: null is committed without any check.
    if (!voiceId) return commitVoice(null)
    isChecking.value = true
    // The flag makes further taps and `cancel` do nothing during the check, and it drops even if
    // the check throws.
    const verdict = await choice.judge(voiceId).finally(() => (isChecking.value = false))
    if (verdict === 'fits') await commitVoice(voiceId)
    else if (verdict !== 'refused') otherLanguage.value = verdict.otherLanguage
  }

  function takeLanguage(): void {
    const label = otherLanguage.value
    otherLanguage.value = ''
    // This doesn't save the voice. The user confirms again, and the voice is then judged against
    // the new language; if the handover fails, the old language stays.
    if (commitLanguage(label)) newLanguage.value = label
  }

  function keepLanguage(): void {
    otherLanguage.value = ''
    // Commits without judging again, as the same question would only come back.
    void commitVoice(selectedId.value)
  }

  function cancel(): void {
    if (isBusy.value) return
    isFilterOpen.value = false
    hush()
    goBack()
  }

  const openVoicePage = (pageName: string, pageProps: Record<string, unknown>) =>
    openPage(props.routeAppId || 'char_manager', pageName, pageProps)

  function edit(voiceId: string): void {
    hush()
    openVoicePage('VoiceEdit', { voiceId })
  }

  async function clone(): Promise<void> {
    if (isCheckingCard.value) return
    hush()
    isCheckingCard.value = true
    try {
      // The key passed along names this page's own entry, the one whose refresh token is watched
      // above.
      if (await requireVoiceCard()) openVoicePage('VoiceUpload', { returnRouteKey: routeKey })
    } catch (error) {
      showCwGlobalToast(errorSentence(error, '音色卡校验失败，请重试'))
    } finally {
      isCheckingCard.value = false
    }
  }

  function openFilter(): void {
    isFilterOpen.value = true
    // The panel opens without waiting for the options, and a failed load leaves it open.
    void catalogue.loadEditorOptions().catch(() => null)
  }

  return {
    tab,
    openTab,
    loadError,
    // The wrapper takes no argument, so an event from a click handler can't be mistaken for
    // `isFresh`.
    reload: () => load(),
    isLoading,
    isListReady: computed(() => isFirstLoadDone.value && !officialFilter.isSettling.value),
    isBusy,
    isCheckingCard,
    isFilterOpen,
    openFilter,
    officialFilter,
    choice,
    voices: computed(() => (tab.value === 'mine' ? myVoices.value : officialFilter.shownVoices.value)),
    otherLanguage,
    takeLanguage,
    keepLanguage,
    confirm,
    cancel,
    edit,
    clone,
  }
}

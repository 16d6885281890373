/*
 * Joins loading, sections, saving, cloning and kept edits around one edited character and returns
 * what the page binds to. The first character to arrive triggers begin(), which restores kept
 * edits and may open the profile. When editing, a submitted section or picked picture is saved
 * straight away through the shared `run`; for a clone it only changes the drafts until the new
 * character is accepted. isBusy combines a running task, a picture being picked and the avatar's
 * own state, and holds back opening, picking and leaving.
 */
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { reviewRevertTarget } from '@/characters/photos/review-withdrawal'
import { UGC_IMAGE_REVIEW_REVERTED_EVENT } from '@/core/notices/image-review-reverted'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { promptImageSource } from '@/ui/media/image-source-prompt'
import { isNativeMobileShell } from '@/ui/media/native-camera'
import { useSensitiveSaveSheet } from '@/ui/sensitive-save/use-sensitive-save-sheet'
import { useWriterPreflight } from '../flow/use-writer-preflight'
import { tellProfileHome } from './tell-profile-home'
import { useCharacterClone } from './use-character-clone'
import { useEditedCharacter } from './use-edited-character'
import { useEditorSaving } from './use-editor-saving'
import { useEditorSections, type EditorSection } from './use-editor-sections'
import { useKeptEdits } from './use-kept-edits'
import { useOneAtATime } from './use-one-at-a-time'
import { useRelationshipStep } from './use-relationship-step'

export interface ProfileEditorProps {
  characterId: string
  /** Opened as soon as the character is there. */
  initialSection?: string
  /** Of the character's home page, once the user is back there. */
  returnTab?: string
  /** `clone` makes another character after this one. */
  intent?: string
  cloneMemory?: boolean
}

export function useProfileEditor(props: Readonly<ProfileEditorProps>, isAvatarBusy: () => boolean) {
  // Read once at setup, so a later change of the prop does not switch the mode.
  const isClone = props.intent === 'clone'
  const characterId = () => props.characterId
  const { goBack, patchRouteProps, registerBackInterceptor } = useShellNavigation()
  const routeKey = useRouteFrameKey()

  const edited = useEditedCharacter({
    characterId,
    isClone,
    // Names `edited` and `saving` before they are assigned, so it may only be called after setup.
    // A clone's voice stays in the draft and goes out with the creation.
    async onCommitVoice(voiceId) {
      await edited.whenLoaded()
      if (!isClone) await saving.saveVoice(voiceId)
    },
  })
  const { rp, portrait, photos, character, loading } = edited
  const sections = useEditorSections(edited)
  const kept = useKeptEdits(edited, sections, characterId)
  const relationship = useRelationshipStep(edited)
  const sheet = useSensitiveSaveSheet()
  const preflight = useWriterPreflight(
    rp,
    () => rp.template && { displayName: rp.displayName.trim(), structuredProfile: edited.submission() },
  )
  const saving = useEditorSaving({
    edited,
    sections,
    relationship,
    sheet,
    onSaved: () => tellProfileHome(props.returnTab),
  })
  // One `run` for saving and cloning alike, so that a second task is dropped while any of them is
  // under way.
  const { isRunning, run } = useOneAtATime()
  const clone = useCharacterClone({
    edited,
    sections,
    preflight,
    run,
    withMemory: () => props.cloneMemory === true,
    onBlockedWords: sheet.onSaveBlocked,
  })

  const isGenerating = ref(false)
  const isBusy = computed(() => isRunning.value || portrait.pickingKind !== null || isAvatarBusy())

  function openSection(section: EditorSection): void {
    if (!isBusy.value) sections.open(section)
  }

  function submitSection(): void {
    // close() leaves the written texts in the drafts, from which the clone is made later; nothing
    // is sent here.
    if (isClone) sections.close()
    else void run(saving.saveSection)
  }

  function keepPhoto(): void {
    if (!isClone && photos.isChanged()) void run(saving.changePhoto)
  }

  async function pickPhoto(): Promise<void> {
    if (isBusy.value || isGenerating.value) return
    let source: 'prompt' | 'camera' | 'library' = 'prompt'
    if (isNativeMobileShell()) {
      const extra = { key: 'generate', text: '生成照片' }
      const choice = await promptImageSource({ title: '角色资料图片上传', extra })
      // Asked again because another task may have started while the prompt was open.
      if (!choice || isBusy.value) return
      if (choice === extra.key) {
        // No picture exists yet on this path, so it ends without keepPhoto().
        isGenerating.value = true
        return
      }
      source = choice === 'camera' ? 'camera' : 'library'
    }
    await portrait.pickPhotoFrom(source)
    keepPhoto()
  }

  function takePickedAvatar(file: File): void {
    // Checked before picking: `run` would drop the save, and the page would show an avatar that
    // was never sent.
    if (isRunning.value) return
    portrait.pickAvatar(file)
    if (!isClone) void run(saving.changeAvatar)
  }

  /** A review has taken down a picture that the page shows. What the user has just picked stays. */
  async function onReview(event: Event): Promise<void> {
    const target = reviewRevertTarget((event as CustomEvent).detail, props.characterId)
    // Reloads the list, while load() leaves a newly picked photo on show.
    if (target === 'reference_photo') await photos.load()
    if (target !== 'avatar' || portrait.avatarFile) return
    const found = await useCharactersRest()
      .getCharacter(props.characterId)
      .catch(() => null) // the picture goes with the next visit
    // Checked a second time, since the user may have picked an avatar during the request.
    if (found && !portrait.avatarFile) edited.adoptAvatar(found)
  }
  window.addEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, onReview)

  /** Sheets, sections and the photo's pages have closed themselves before this is asked. */
  const removeInterceptor = registerBackInterceptor(routeKey, () => {
    // While busy this answers true and changes nothing. Otherwise it puts the clone's result away
    // and answers true only if one was shown.
    if (isBusy.value) return true
    const isCardShown = clone.isResultShown.value
    clone.isResultShown.value = false
    return isCardShown
  })
  onBeforeUnmount(() => {
    window.removeEventListener(UGC_IMAGE_REVIEW_REVERTED_EVENT, onReview)
    removeInterceptor()
  })

  function begin(): void {
    // Comes first, so that a section restored from the kept edits wins over the initial one, which
    // opens only if none is open.
    kept.begin()
    if (isClone || props.initialSection !== 'profile') return
    // Cleared from the route, so that building the page again does not open the profile once more.
    patchRouteProps(routeKey, { initialSection: undefined })
    if (!sections.section.value) sections.open('profile')
  }
  // Runs inside the assignment in read(), and only when null gives way to a character. The new
  // objects set after an avatar or voice change do not begin again.
  watch(character, (now, before) => now && !before && begin(), { flush: 'sync' })

  return {
    edited,
    sections,
    relationship,
    sheet,
    preflight,
    saving,
    clone,
    isGenerating,
    isBusy,
    isReady: computed(() => character.value !== null),
    errorText: loading.errorText,
    load: loading.load,
    openSection,
    submitSection,
    pickPhoto,
    keepPhoto,
    takePickedAvatar,
    // Goes through `run` because cleaning may send the held avatar again.
    cleanBlockedWords: () => run(saving.cleanAndContinue),
    leave: (): void => void (isBusy.value || goBack()),
  }
}

/*
 * Holds the state of a sheet in which a persona is created or edited, and stores it through the
 * character manager handed in. Both ways in, `startCreate` and `editOne`, go through `open`, which
 * refills the one reactive form and then lays a kept draft over it. While the sheet is open, a
 * watcher writes changes of the form into the drafts. A save or removal that succeeds closes the
 * sheet, which empties the draft at once and lets the picked picture go a little later.
 */
import { onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import type { Character, StructuredProfile } from '@/characters/data/character'
import type { CharacterSaveForm } from '@/characters/manager/character-save-form'
import type { useCharacterManager } from '@/characters/manager/use-character-manager'
import { formDraftOf, saveDraft } from '@/core/drafts'
import { isDictionary } from '@/platform/read-values'

/** So long does the sheet slide out. */
export const SHEET_SLIDE_MS = 300
export const PERSONA_TEMPLATE_KEY = 'persona-default'

type Manager = Pick<
  ReturnType<typeof useCharacterManager>,
  'saveCharacter' | 'removeCharacter' | 'createdWithoutAvatar'
>

interface MaskForm extends CharacterSaveForm {
  worldbookId: string | null
  editorTemplateKey: string | null
}

const emptyForm = (): MaskForm => ({
  displayName: '',
  worldbookId: null,
  editorTemplateKey: null,
  structuredProfile: {},
  ttsVoiceId: null,
  cultivationType: null,
})

/** The persona that is being written: a new one or one of the user's. */
export function useMaskEditor({ saveCharacter, removeCharacter, createdWithoutAvatar }: Manager) {
  const editorOpen = ref(false)
  const editorMode = ref<'create' | 'edit'>('create')
  const form = reactive(emptyForm())
  const edited = shallowRef<Character | null>(null)
  /** From the start, since the world isn't the persona's own yet or a reload left something unsaved. */
  const isUnsaved = ref(false)
  const avatarFile = shallowRef<File | null>(null)
  const previewUrl = ref('')
  const currentAvatarUrl = ref('')
  let closing: ReturnType<typeof setTimeout> | undefined

  // Reads `edited` at the moment of the call, so the place moves from `mask:new` to `mask:<id>` as
  // soon as a persona is set.
  const draftPlace = () => `mask:${edited.value?.id ?? 'new'}`
  // Only the name and the profile make up a draft; a change of voice alone leaves this text as it
  // was.
  const written = () =>
    JSON.stringify({ displayName: form.displayName, structuredProfile: form.structuredProfile })
  let opened = ''
  watch(form, () => {
    // Text equal to that at opening is stored as an empty draft, so a letter typed and deleted
    // again leaves nothing behind.
    if (editorOpen.value) saveDraft(draftPlace(), written() === opened ? '' : written())
  })

  function dropPickedFile(): void {
    // Without this, a sheet reopened within the 300 ms of sliding would lose its newly picked
    // picture to the old timer.
    clearTimeout(closing)
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    previewUrl.value = ''
    avatarFile.value = null
  }

  function onAvatarFileFromPicker(file: File): void {
    dropPickedFile()
    avatarFile.value = file
    previewUrl.value = URL.createObjectURL(file)
  }

  function open(mode: 'create' | 'edit', persona: Character | null, given: Partial<MaskForm>): void {
    dropPickedFile()
    editorMode.value = mode
    edited.value = persona
    currentAvatarUrl.value = persona?.avatarUrl ?? ''
    // The empty form goes in first, so that no value of the persona edited before remains where
    // `given` has none.
    Object.assign(form, emptyForm(), given)
    // Taken before the draft is laid over the form: a restored draft then differs from `opened`
    // and is kept on.
    opened = written()
    const kept = formDraftOf<typeof form>(draftPlace())
    Object.assign(form, kept)
    // With a stored world of null and a given one of 'w1', the form counts as unsaved although
    // nobody has typed yet.
    isUnsaved.value = Object.keys(kept).length > 0 || (!!persona && form.worldbookId !== persona.worldbookId)
    editorOpen.value = true
  }

  /** The picture stays until the sheet has slid out. */
  function closeEditor(): void {
    // Closed before the draft is emptied: a form change still waiting for the watcher then can't
    // write the draft back.
    editorOpen.value = false
    saveDraft(draftPlace(), '')
    clearTimeout(closing)
    closing = setTimeout(dropPickedFile, SHEET_SLIDE_MS)
  }

  function startCreate(worldbookId: string | null): void {
    open('create', null, { worldbookId, editorTemplateKey: PERSONA_TEMPLATE_KEY })
  }

  /** A persona without a template is written by the usual one; `worldbookId` takes in one without a world. */
  function editOne(persona: Character, worldbookId = persona.worldbookId): void {
    open('edit', persona, {
      displayName: persona.displayName,
      worldbookId,
      editorTemplateKey: persona.editorTemplateKey || PERSONA_TEMPLATE_KEY,
      structuredProfile: { ...persona.structuredProfile },
      ttsVoiceId: persona.ttsVoiceId ?? null,
      cultivationType: persona.cultivationType === 'cultivate' ? 'cultivate' : null,
    })
  }

  async function doSave(roleSummaryTemplateMax: number | null) {
    const before: unknown = edited.value?.structuredProfile
    const result = await saveCharacter(editorMode.value, form, avatarFile.value, edited.value?.id ?? null, {
      roleSummaryTemplateMax,
      previousStructuredProfile: isDictionary(before) ? (before as StructuredProfile) : null,
    })
    // If the character was made but its picture wasn't stored, the sheet stays open and turns to
    // editing, so that the next save updates this character and doesn't create a second one.
    if (result === true) closeEditor()
    else if (createdWithoutAvatar.value) {
      // Has to come before `edited` changes, or the draft under `mask:new` would stay and turn up
      // in the next new persona.
      saveDraft(draftPlace(), '')
      edited.value = createdWithoutAvatar.value
      editorMode.value = 'edit'
    }
    return result
  }

  async function doRemove(): Promise<void> {
    if (edited.value && (await removeCharacter(edited.value))) closeEditor()
  }

  onBeforeUnmount(dropPickedFile)
  return {
    editorOpen,
    editorMode,
    form,
    isUnsaved,
    previewUrl,
    currentAvatarUrl,
    onAvatarFileFromPicker,
    closeEditor,
    startCreate,
    editOne,
    doSave,
    doRemove,
  }
}

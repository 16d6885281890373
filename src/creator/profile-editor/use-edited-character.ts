/*
 * Loads a character into the drafts that the editor works on and hands them out together as one
 * object. read() fetches the character and its template, fills the flow state, bond and pictures,
 * and sets `character` last, so that whoever watches it finds the rest in place. Afterwards rp,
 * bond and portrait hold the edits, while character and savedProfile hold what is stored.
 * submission() joins saved and edited values into the profile to send.
 */
import { ref, shallowRef, watch } from 'vue'
import type { Character, StructuredProfile } from '@/characters/data/character'
import { isBondModeEnabled } from '@/characters/life/data/bond-mode'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { getSessionUserId } from '@/core/session/access'
import { isUnifiedArchiveNativeVersion, refreshNativeAppVersion } from '@/platform/native-app-info'
import { isDictionary } from '@/platform/read-values'
import { useLoad } from '@/ui/loading/use-load'
import { pullWriterCustomLibrary } from '../data/customs/writer-customs'
import { readPersonalityDrafts } from '../data/personality-drafts'
import { createFlowState } from '../flow/create-flow-state'
import { createPortraitDraft } from '../stages/portrait/portrait-draft'
import { createRelationshipBond } from '../stages/relationship/relationship-bond'
import { buildEditorProfile } from './editor-profile'
import { useEditorPhotos } from './use-editor-photos'

const NO_TEMPLATE = '编辑模板缺失，请刷新后重试'

export type EditedCharacter = ReturnType<typeof useEditedCharacter>

interface Options {
  characterId: () => string
  /** A new character is made of this one, which stays as it is. */
  isClone: boolean
  onCommitVoice: (voiceId: string | null) => unknown
}

/** The character as the server has it, and what the user makes of it. */
export function useEditedCharacter({ characterId, isClone, onCommitVoice }: Options) {
  // autoLoad is off because the template key comes with the character; read() loads the template
  // once it knows the key.
  const rp = createFlowState({ writerMode: true, applyEmptyDefaults: false, autoLoad: false, onCommitVoice })
  const portrait = createPortraitDraft()
  const bond = createRelationshipBond(rp)
  const photos = useEditorPhotos(portrait, characterId)
  const character = shallowRef<Character | null>(null)
  const savedProfile = shallowRef<StructuredProfile>({})
  const isUnified = ref(false)

  async function read(signal: AbortSignal): Promise<true> {
    // Not awaited, so the character does not have to wait for the custom library.
    void pullWriterCustomLibrary()
    const found = await useCharactersRest().getCharacter(characterId())
    if (found.characterType !== 'npc') throw new Error('这份资料不能在这里改')
    const templateKey = found.editorTemplateKey?.trim()
    if (!templateKey) throw new Error(NO_TEMPLATE)
    // Refreshed first, because isUnifiedArchiveNativeVersion() below answers synchronously.
    await refreshNativeAppVersion()
    await rp.loadTemplate(templateKey)
    if (!rp.template) throw new Error(rp.errorMsg || NO_TEMPLATE)
    // An outdated load stops here, before it fills in the profile, bond and pictures.
    if (signal.aborted) return true

    isUnified.value = isUnifiedArchiveNativeVersion()
    // A copy, so that the saved profile and the fetched character do not share one object.
    // Anything but a dictionary counts as an empty profile.
    savedProfile.value = isDictionary(found.structuredProfile) ? { ...found.structuredProfile } : {}
    const userId = getSessionUserId()
    // Drafts are read only when the user edits a character of their own and the unified archive is
    // available; otherwise begin() gets no personalityDrafts key at all.
    const hasDrafts = !isClone && isUnified.value && found.ownerUserId === userId
    // A clone of 林夏 starts out as 林夏的分身, and one whose original has a blank name as 角色的分身.
    rp.begin({
      profile: savedProfile.value,
      displayName: isClone ? `${found.displayName.trim() || '角色'}的分身` : found.displayName,
      ttsVoiceId: found.ttsVoiceId,
      ...(hasDrafts && { personalityDrafts: readPersonalityDrafts(userId, found.id) }),
    })
    const isBondOn = isBondModeEnabled(found.cultivationType)
    // A clone starts its bond choice afresh and is only told what the original had, whereas an
    // edit shows the stored state.
    if (isClone) {
      bond.reset()
      bond.rememberRestoredBond(isBondOn)
      await bond.initialize()
    } else bond.restoreEditable(isBondOn)
    portrait.setPreviewUrl('avatar', found.avatarUrl ?? '')
    // load() catches its own errors, so missing photos do not stop the character from opening.
    await photos.load()
    // Must stay last: the page begins synchronously on the first value set here and relies on the
    // filled drafts.
    character.value = found
    return true
  }

  const submission = (): StructuredProfile =>
    rp.template
      ? buildEditorProfile({
          template: rp.template,
          saved: savedProfile.value,
          edited: rp.profile,
          isUnified: isUnified.value,
        })
      : {}

  const loading = useLoad(read)

  return {
    rp,
    portrait,
    bond,
    photos,
    character,
    savedProfile,
    isUnified,
    isClone,
    submission,
    loading,
    /** A voice may be chosen on the page above before this one is built anew. */
    whenLoaded: (): Promise<void> =>
      new Promise((resolve) => {
        const stop = watch(
          loading.isLoading,
          (isLoading) => {
            // Resolves as soon as nothing is loading, which says nothing about success; saveVoice
            // checks for the character itself.
            if (isLoading) return
            resolve()
            // With `immediate` the callback can run before `stop` has been assigned, and calling
            // it directly would throw. The microtask waits until the assignment is done.
            queueMicrotask(() => stop())
          },
          { immediate: true },
        )
      }),
    summaryMaxLength: () => rp.template?.fields.find(({ key }) => key === 'role_summary')?.maxLength,
    /** Of the character itself; another picture of it may have been taken down or saved meanwhile. */
    adoptAvatar({ avatarUrl, avatarObjectKey }: Pick<Character, 'avatarUrl' | 'avatarObjectKey'>): void {
      // A new object, because a shallowRef does not notice a change to a field of its value.
      if (character.value) character.value = { ...character.value, avatarUrl, avatarObjectKey }
      portrait.setPreviewUrl('avatar', avatarUrl ?? '')
    },
  }
}

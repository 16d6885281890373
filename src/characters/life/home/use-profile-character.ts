/*
 * Loads a character and then its editor template, and publishes both once the second answer is in.
 * A watch starts this at setup and on a changed id or token, and a reverted image review can start
 * it too. Only the newest load may publish, report an error or end the loading state.
 */
import { onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { Character } from '@/characters/data/character'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { errorSentence } from '@/core/error-sentence'
import { onImageReviewReverted } from '@/core/notices/image-review-reverted'
import { useCharactersRest } from '@/core/root/use-characters-rest'

/** The character that a page shows, read again for another one and whenever `reloadToken` changes. */
export function useProfileCharacter(
  getId: () => string,
  getReloadToken: () => unknown,
  onLoaded: () => void,
) {
  const rest = useCharactersRest()
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  const character = shallowRef<Character | null>(null)
  const template = shallowRef<EditorTemplate | null>(null)
  const isLoading = ref(true)
  const errorText = ref('')
  let latest = 0

  async function load(): Promise<void> {
    const mine = ++latest
    const id = getId().trim()
    // A reload of the same id keeps the old character visible; for another id it goes at once, so
    // the page never shows the wrong one meanwhile.
    if (character.value && character.value.id !== id) character.value = null
    errorText.value = id ? '' : '角色不存在'
    isLoading.value = Boolean(id)
    if (!id) return
    // Compared by reference after both awaits: any assignment in between replaces the object, and
    // the answer then yields to it.
    const former = character.value
    try {
      const found = await rest.getCharacter(id)
      const key = found.editorTemplateKey.trim()
      // Without its template the page shows what needs none.
      const layout = key ? await loadTemplateByKey(key).catch(() => null) : null
      if (mine !== latest) return
      // What was saved meanwhile is newer.
      if (character.value === former) character.value = found
      template.value = layout
      onLoaded()
    } catch (error) {
      if (mine === latest) errorText.value = errorSentence(error)
    } finally {
      if (mine === latest) isLoading.value = false
    }
  }

  onImageReviewReverted(({ characterId }) => {
    // A notice without an id may concern this character as well, so it reloads too.
    if (!characterId || characterId === getId().trim()) void load()
  })
  // Makes pending answers stale, so `onLoaded` isn't called for a page that is gone.
  onBeforeUnmount(() => (latest += 1))
  watch([getId, getReloadToken], load, { immediate: true })

  return { character, template, isLoading, errorText, load }
}

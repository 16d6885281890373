/*
 * Loads the persona template and a world when the component mounts, and again whenever the browser
 * comes back online. Each loader skips what it already has or is still fetching, so `load` can be
 * called at any time and works as a retry. The computed values read the template's fields and fall
 * back to defaults until it is there. Only the template decides `isReady`; the world may still be
 * missing.
 */
import { computed, onBeforeUnmount, onMounted, ref, shallowRef } from 'vue'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { roleSummaryMaxLength } from '@/characters/data/profile-limits'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { listWorldbooks } from '@/characters/data/worldbooks'
import { errorSentence } from '@/core/error-sentence'
import { PERSONA_TEMPLATE_KEY } from './persona-draft'

/**
 * These bounds hold when the template gives no number of its own.
 */
const YOUNGEST = 18
const OLDEST = 99

/** What the server has to give before somebody can be created: the form's template and a world. */
export function usePersonaBasis() {
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  const template = shallowRef<EditorTemplate | null>(null)
  const templateLoading = ref(false)
  const templateError = ref('')
  const worldbookId = ref('')
  const worldbookLoading = ref(false)

  async function loadTemplate(): Promise<void> {
    // After a failure `template` is still null, so the next call tries again; after a success it
    // returns here.
    if (template.value || templateLoading.value) return
    templateLoading.value = true
    templateError.value = ''
    try {
      template.value = await loadTemplateByKey(PERSONA_TEMPLATE_KEY)
    } catch (error) {
      templateError.value = errorSentence(error)
    } finally {
      templateLoading.value = false
    }
  }

  async function loadWorldbook(): Promise<void> {
    if (worldbookId.value || worldbookLoading.value) return
    worldbookLoading.value = true
    try {
      // The first world in the list is used. An empty list leaves the id empty, which counts as
      // not loaded, so a later call asks again.
      worldbookId.value = (await listWorldbooks())[0]?.id ?? ''
    } catch (error) {
      console.warn('[cw-onboarding] no world yet', error) // asked for again before it is needed
    } finally {
      worldbookLoading.value = false
    }
  }

  function load(): void {
    // Neither promise needs awaiting: both loaders catch their own errors.
    void loadTemplate()
    void loadWorldbook()
  }
  onMounted(() => {
    load()
    window.addEventListener('online', load)
  })
  // Takes the same function that was added; a new arrow function here would remove nothing.
  onBeforeUnmount(() => window.removeEventListener('online', load))

  const fieldOf = (key: string) => template.value?.fields.find((field) => field.key === key)
  const ageHints = computed(() => fieldOf('age')?.ui.wizard ?? {})

  return {
    templateError,
    worldbookId,
    load,
    loadWorldbook,
    isLoading: computed(() => templateLoading.value || worldbookLoading.value),
    isReady: computed(() => template.value !== null),
    genderOptions: computed(() => fieldOf('gender')?.options ?? []),
    defaultAge: computed(() => ageHints.value.defaultValue),
    ages: computed(() => {
      const { min, max } = ageHints.value
      const from = typeof min === 'number' ? min : YOUNGEST
      const to = typeof max === 'number' ? max : OLDEST
      // Both ends are included: 18 to 99 gives 99 - 18 + 1 = 82 ages. If `min` exceeds `max` the
      // length is held at 0 and the list is empty.
      return Array.from({ length: Math.max(0, to - from + 1) }, (_, at) => from + at)
    }),
    roleSummaryLimit: computed(() => roleSummaryMaxLength(fieldOf('role_summary')?.maxLength)),
  }
}

/*
 * Fetches the editor template for a flow and puts it into the shared flow values, with a loading
 * flag and an error text for the page. Each load gets a sequence number, and only the load with
 * the newest number may write its result, its error or the end of loading. Callers can ask
 * repeatedly: a request that fits the running load joins it instead of starting another.
 */
import { ref } from 'vue'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { useCharacterEditorTemplates } from '@/characters/data/use-character-editor-templates'
import { errorSentence } from '@/core/error-sentence'
import { numberFieldBounds, writerDefaultValue } from '../data/field-settings'
import { TUIJIAN_V2_TEMPLATE_KEY } from '../data/profile-dates'
import type { FlowValues } from './flow-values'

interface TemplateOptions {
  writerMode: boolean
  applyEmptyDefaults: boolean
}

/** Loads the form of the flow; a load for another form overtakes the one under way. */
export function createTemplateLoader(
  values: FlowValues,
  { writerMode, applyEmptyDefaults }: TemplateOptions,
) {
  const { loadTemplateByKey } = useCharacterEditorTemplates()
  // True before the first load too, so a page doesn't look ready while there is no template.
  const loading = ref(true)
  const errorMsg = ref('')
  let wantedKey = ''
  let sequence = 0
  let running: Promise<void> | null = null

  // Fills only fields that are still empty, so values from a draft survive. The age gets its
  // default outside writer mode only.
  function fillEmpty(template: EditorTemplate): void {
    const fieldOf = (key: string) => template.fields.find((field) => field.key === key)
    const age = fieldOf('age')
    const defaults = {
      gender: writerDefaultValue(fieldOf('gender')),
      age: age && !writerMode ? String(numberFieldBounds(age).defaultValue) : '',
      common_language: writerDefaultValue(fieldOf('common_language')),
    }
    for (const [key, value] of Object.entries(defaults)) {
      if (value && !values.text(key)) values.setField(key, value)
    }
  }

  async function load(mine: number): Promise<void> {
    try {
      const template = await loadTemplateByKey(wantedKey || TUIJIAN_V2_TEMPLATE_KEY, { cache: writerMode })
      // An overtaken load stops here, before it can put defaults or a template of the wrong form
      // into the flow.
      if (mine !== sequence) return
      // Defaults go in before the template is published, so whoever waits for the template finds
      // them there.
      if (applyEmptyDefaults) fillEmpty(template)
      values.template.value = template
    } catch (error) {
      if (mine === sequence) errorMsg.value = errorSentence(error)
    } finally {
      if (mine === sequence) {
        loading.value = false
        running = null
      }
    }
  }

  /** Settles when the load that it joined or began has ended. */
  function loadTemplate(key = ''): Promise<void> {
    const wanted = key.trim()
    // A call without a key accepts whichever form is being loaded; a different key starts a new
    // load.
    if (running && (!wanted || wanted === wantedKey)) return running
    if (!wanted && values.template.value) return Promise.resolve()
    // The key is kept after a failure, so a later call without a key tries the same form again.
    if (wanted) wantedKey = wanted
    loading.value = true
    errorMsg.value = ''
    running = load((sequence += 1))
    return running
  }

  return { loading, errorMsg, loadTemplate }
}

/*
 * Loads editor templates from the server, as a list held in refs for one caller or singly by key
 * through maps shared by the whole module. Both ways fetch the catalog headers first and end in
 * one request helper that throws when the answer isn't ok. Only the single load uses the maps: a
 * finished template is kept when the caller asks for caching, and a running request is joined in
 * either case.
 */
import { ref, shallowRef } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { callApi } from '@/platform/call-api'
import { isDictionary, listOf } from '@/platform/read-values'
import type { CharacterType } from './character'
import { readEditorTemplate, type EditorTemplate } from './editor-template'
import { failedAnswer } from './failed-answer'
import { personalityCatalogHeaders } from './personality-catalog'

const TEMPLATES = '/v1/character-editor-templates'

/** Templates outlive every screen; what a failed request asked for is asked for again. */
const cache = new Map<string, EditorTemplate>()
const inFlight = new Map<string, Promise<EditorTemplate>>()

export function useCharacterEditorTemplates() {
  const items = shallowRef<EditorTemplate[]>([])
  const loading = ref(false)
  const errorMsg = ref('')

  async function loadPublishedTemplates(characterType?: CharacterType): Promise<void> {
    loading.value = true
    errorMsg.value = ''
    try {
      const query = characterType ? `?targetCharacterType=${encodeURIComponent(characterType)}` : ''
      const answer = await request(TEMPLATES + query, await personalityCatalogHeaders())
      // Assigned only after a good answer, so a failed load leaves the earlier list in place; an
      // answer that isn't a dictionary empties it.
      items.value = isDictionary(answer) ? listOf(answer.items).map(readEditorTemplate) : []
    } catch (error) {
      errorMsg.value = errorSentence(error)
      throw error
    } finally {
      loading.value = false
    }
  }

  return { items, loading, errorMsg, loadPublishedTemplates, loadTemplateByKey }
}

async function loadTemplateByKey(key: string, options: { cache?: boolean } = {}): Promise<EditorTemplate> {
  const name = key.trim()
  if (!name) throw new Error('editor_template_key_required')
  const headers = await personalityCatalogHeaders()
  // The headers are part of the key, so a template fetched under one app version or catalog isn't
  // handed out under another. An absent header leaves its place blank: name "a" with neither gives
  // "a||".
  const cacheKey = [name, headers['x-native-app-version'] ?? '', headers['x-personality-catalog'] ?? ''].join(
    '|',
  )
  const cached = options.cache && cache.get(cacheKey)
  if (cached) return cached
  const template = await shareRequest(cacheKey, () =>
    request(`${TEMPLATES}/${encodeURIComponent(name)}`, headers).then(readEditorTemplate),
  )
  if (options.cache) cache.set(cacheKey, template)
  return template
}

function shareRequest(cacheKey: string, send: () => Promise<EditorTemplate>): Promise<EditorTemplate> {
  // The entry goes once the request settles, whether it succeeded or failed. Without that, later
  // callers would be handed the same old result or rejection for good.
  const running = inFlight.get(cacheKey) ?? send().finally(() => inFlight.delete(cacheKey))
  inFlight.set(cacheKey, running)
  return running
}

async function request(path: string, headers: Record<string, string>): Promise<unknown> {
  const answer = await callApi(path, { headers, token: null })
  if (!answer.ok) throw failedAnswer(answer)
  return answer.json
}

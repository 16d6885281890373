import { ref } from 'vue'
import { assertWorldbookSavable } from '@/core/guard/save-guards'
import { isStillThem, stateOf } from '@/core/session/forgetting'
import { isDictionary, listOf } from '@/platform/read-values'
import {
  fetchWorldbookEntries,
  patchWorldbookEntry,
  postWorldbookEntry,
  WORLDBOOK_CONTENT_MAX_LENGTH,
} from './worldbook-entries'
import { signedInDeletion, signedInRequest } from './signed-in-request'

export interface Worldbook {
  id: string
  name: string
  description?: string
}

const WORLDS = '/v1/worldbooks'
const worldPath = (id: string) => `${WORLDS}/${encodeURIComponent(id)}`

/** One list for every screen that shows worlds. */
const worldbooks = stateOf<Worldbook[]>('user', () => [])
const loading = ref(false)
/** Whether the last attempt to load them failed. */
const failed = ref(false)

export async function listWorldbooks(): Promise<Worldbook[]> {
  const answer = await signedInRequest(WORLDS)
  return (isDictionary(answer) ? listOf(answer.items) : []) as Worldbook[]
}

export function useWorldbooks() {
  return {
    worldbooks,
    loading,
    failed,
    getWorldbook,
    loadWorldbooks,
    createWorldbook,
    updateWorldbook,
    deleteWorldbook,
  }
}

async function getWorldbook(id: string): Promise<Worldbook> {
  return (await signedInRequest(worldPath(id))) as Worldbook
}

async function loadWorldbooks(): Promise<void> {
  const isStillHere = isStillThem('user')
  loading.value = true
  try {
    const found = await listWorldbooks()
    if (isStillHere()) worldbooks.value = found
    failed.value = false
  } catch (error) {
    console.warn('[cw-worldbook] worlds not loaded', error) // the list shown before stays
    failed.value = true
  } finally {
    loading.value = false
  }
}

/** The characters read a world's description as its first entry, so it is written there too. */
async function createWorldbook(name: string, description: string): Promise<Worldbook> {
  assertSavable(name, description)
  const world = (await signedInRequest(WORLDS, 'POST', { name, description }, { once: true })) as Worldbook
  if (description.trim()) {
    try {
      await postWorldbookEntry(world.id, name, description)
    } catch (error) {
      await signedInRequest(worldPath(world.id), 'DELETE').catch(() => undefined) // the cause matters more
      throw error
    }
  }
  await loadWorldbooks()
  return world
}

async function updateWorldbook(id: string, name: string, description: string): Promise<void> {
  assertSavable(name, description)
  await updateDescriptionEntry(await getWorldbook(id), name, description)
  await signedInRequest(worldPath(id), 'PATCH', { name, description })
  await loadWorldbooks()
}

/** An entry that the user has rewritten since is theirs; a new description then gets one of its own. */
async function updateDescriptionEntry(stored: Worldbook, name: string, description: string): Promise<void> {
  const before = (stored.description ?? '').trim()
  const after = description.trim()
  const [first] = await fetchWorldbookEntries(stored.id)
  // A save that failed halfway has written the entry already.
  if (first && [before, after].includes(first.content.trim())) {
    await patchWorldbookEntry(first.id, { title: name, content: description })
  } else if (after && (!first || after !== before)) {
    await postWorldbookEntry(stored.id, name, description)
  }
}

/** False when the server refuses or can't be reached. */
async function deleteWorldbook(id: string): Promise<boolean> {
  try {
    await signedInDeletion(worldPath(id))
  } catch (error) {
    console.warn('[cw-worldbook] world not deleted', error)
    return false
  }
  await loadWorldbooks()
  return true
}

function assertSavable(name: string, description: string): void {
  assertWorldbookSavable(name, description)
  if (description.trim().length > WORLDBOOK_CONTENT_MAX_LENGTH) throw new Error('内容请在 2000 字以内。')
}

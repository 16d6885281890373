/*
 * Reads and writes the entries of a worldbook through signed-in requests, as plain functions and
 * as a composable with state for a screen. The composable sends its work through one runner that
 * clears the old error, raises a busy flag if given one, and both records and rethrows a failure.
 * Creating and updating first check the text, then write, then reload the list; deleting skips the
 * check.
 */
import { ref, shallowRef } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { assertWorldbookEntrySavable } from '@/core/guard/save-guards'
import { isDictionary, listOf } from '@/platform/read-values'
import { signedInDeletion, signedInRequest } from './signed-in-request'

export interface WorldbookEntry {
  id: string
  worldbookId: string
  title: string
  content: string
  enabled: boolean
}

/** Of an entry's content, and of a world's description. */
export const WORLDBOOK_CONTENT_MAX_LENGTH = 2000

const ENTRIES = '/v1/worldbook/entries'
const entryPath = (id: string) => `${ENTRIES}/${encodeURIComponent(id)}`

export async function fetchWorldbookEntries(worldbookId: string): Promise<WorldbookEntry[]> {
  const answer = await signedInRequest(`${ENTRIES}?worldbookId=${encodeURIComponent(worldbookId)}`)
  // An answer of another shape gives an empty list. The entries themselves are only cast, not
  // checked field by field.
  return (isDictionary(answer) ? listOf(answer.items) : []) as WorldbookEntry[]
}

export async function postWorldbookEntry(
  worldbookId: string,
  title: string,
  content: string,
): Promise<WorldbookEntry> {
  const body = { worldbookId, title, content, enabled: true }
  return (await signedInRequest(ENTRIES, 'POST', body, { once: true })) as WorldbookEntry
}

export async function patchWorldbookEntry(
  entryId: string,
  patch: Partial<WorldbookEntry>,
): Promise<WorldbookEntry> {
  return (await signedInRequest(entryPath(entryId), 'PATCH', patch)) as WorldbookEntry
}

/** The settings of one world, for one screen. */
export function useWorldbookEntries() {
  // Shallow, so a new array has to be assigned for watchers to notice; changing an entry in place
  // goes unseen.
  const entries = shallowRef<WorldbookEntry[]>([])
  const loading = ref(false)
  const saving = ref(false)
  const errorMsg = ref('')

  // Pass null for work that should show no busy state. The flag is lowered in finally, so a
  // failure can't leave it up.
  async function run<T>(busy: typeof loading | null, work: () => Promise<T>): Promise<T> {
    errorMsg.value = ''
    try {
      if (busy) busy.value = true
      return await work()
    } catch (error) {
      errorMsg.value = errorSentence(error)
      throw error
    } finally {
      if (busy) busy.value = false
    }
  }

  // Touches no busy flag itself: a plain load shows loading, while a reload after a write keeps
  // saving up until it has ended.
  async function refresh(worldbookId: string): Promise<WorldbookEntry[]> {
    entries.value = await fetchWorldbookEntries(worldbookId)
    return entries.value
  }

  /** What was saved is saved, also when the list can't be read again at once. */
  function write<T>(worldbookId: string, work: () => Promise<T>): Promise<T> {
    return run(saving, async () => {
      const written = await work()
      // Caught inside the work, so the runner sees a success and errorMsg stays blank. If the
      // write itself fails, this reload is never reached.
      await refresh(worldbookId).catch((error: unknown) => {
        console.warn('[cw-worldbook] entries not reloaded', error)
      })
      return written
    })
  }

  function assertSavable(title: string, content: string): Promise<void> {
    // The async wrapper turns a throw from the guard into a rejection that the runner can record.
    // It runs before the write, so refused text never raises saving or sends a request.
    return run(null, async () => assertWorldbookEntrySavable(title, content))
  }

  return {
    entries,
    loading,
    saving,
    errorMsg,
    loadEntries: (worldbookId: string) => run(loading, () => refresh(worldbookId)),
    getEntry: (entryId: string) =>
      run(null, async () => (await signedInRequest(entryPath(entryId))) as WorldbookEntry),
    async createEntry(worldbookId: string, title: string, content: string): Promise<WorldbookEntry> {
      await assertSavable(title, content)
      return write(worldbookId, () => postWorldbookEntry(worldbookId, title, content))
    },
    async updateEntry(
      entryId: string,
      worldbookId: string,
      title: string,
      content: string,
    ): Promise<WorldbookEntry> {
      await assertSavable(title, content)
      // enabled goes out as true with each update, whatever the entry held before.
      const patch = { title, content, enabled: true, worldbookId }
      return write(worldbookId, () => patchWorldbookEntry(entryId, patch))
    },
    async deleteEntry(entryId: string, worldbookId: string): Promise<void> {
      await write(worldbookId, () => signedInDeletion(entryPath(entryId)))
    },
  }
}

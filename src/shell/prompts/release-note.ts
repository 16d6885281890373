/*
 * Looks up the release note for the installed app version and puts it in the shared slot unless
 * this user has closed it before. Half a second after a user id is known, the check goes through
 * the disclosure, the other prompts and the app info, and then asks the server. Closing stores the
 * seen mark; a check that a prompt or the disclosure stopped needs another call of
 * checkReleaseNote.
 */
import { onScopeDispose, watch } from 'vue'
import { callApi } from '@/platform/call-api'
import type { NativeAppInfo } from '@/platform/injected-app-info'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { isDictionary, trimmedText } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import {
  promptUserId,
  shownPrompts,
  usePromptTimer,
  type PromptStage,
  type ReleaseNote,
} from './prompt-stage'

const PAUSE_MS = 500

const storage = new LocalStorageAdapter()
const seenKey = (userId: string, noteId: string): string => `release_note_seen:${userId}:${noteId}`

export async function fetchCurrentReleaseNote({
  platform,
  nativeAppVersion,
}: NativeAppInfo): Promise<ReleaseNote | null> {
  const query = { platform, version: nativeAppVersion }
  const { ok, status, fields } = await callApi('/v1/release-notes/current', { query, token: null })
  // A failed call throws, to be told apart from null, which means that there is no note.
  if (!ok) throw new Error(`release_notes_current_failed:${status}`)
  const { note } = fields
  if (!isDictionary(note)) return null
  return { id: String(note.id), title: trimmedText(note.title), body: trimmedText(note.body) }
}

export function markReleaseNoteSeen(userId: string, noteId: string): void {
  storage.setItem(seenKey(userId, noteId), '1')
}

/** Asked about once a user and version, as long as the page lives. */
let checked = ''

/** After an update of the phone app, tells each user once what is new. */
export function useReleaseNote(stage: PromptStage) {
  const { usage, dailyCharging, releaseNote } = shownPrompts
  async function checkReleaseNote(userId: string): Promise<void> {
    if (await stage.isYouthDisclosureAwaited()) return
    if (stage.isYouthDisclosureVisible() || usage.value || dailyCharging.value) return
    const info = await loadNativeAppInfo()
    const key = `${userId}:${info.platform}:${info.nativeAppVersion}`
    if (info.platform === 'web' || !info.nativeAppVersion.trim() || key === checked) return
    // Set before the request, so that a second check in the meantime doesn't ask as well; the
    // returns above leave it alone, so a check that was stopped there can be tried again.
    checked = key
    const note = await fetchCurrentReleaseNote(info)
    const isNews = note && storage.getItem(seenKey(userId, note.id)) !== '1'
    // The user may have changed during the fetch.
    if (isNews && userId === promptUserId()) releaseNote.value = note
  }

  const timer = usePromptTimer(PAUSE_MS)
  const check = (userId: string) => void checkReleaseNote(userId).catch(() => undefined)
  // A change of user within the pause replaces the pending check.
  watch(promptUserId, (userId) => userId && timer.set(check, userId), { immediate: true })
  onScopeDispose(() => {
    if (releaseNote.value) checked = '' // not read yet
    releaseNote.value = null
  })

  return {
    checkReleaseNote: check,
    close() {
      const note = releaseNote.value
      releaseNote.value = null // even when the store is full
      if (note) markReleaseNoteSeen(promptUserId(), note.id)
    },
  }
}

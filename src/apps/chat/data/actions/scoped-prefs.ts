/*
 * Reads and saves settings per subject and keeps the list in step with them. A general change is
 * saved first and the affected data loaded afterwards, while a pin shows in the list first and is
 * undone if saving fails. In both cases a failed reload does not turn a saved change into an
 * error.
 */
import type { Dictionary } from '@/platform/read-values'
import type { ScopedPrefsSubject } from '../api/scoped-prefs'
import { conversationRow } from '../conversation-rows'
import { CONVERSATION_PINNED_PREF_KEY } from '../rules/scoped-pref-keys'
import type { ChatContext } from './context'
import { loadConversations, refreshConversations, updateConversationLocal } from './conversation-list'
import { loadFriendGraph } from './friend-graph'

export function fetchScopedPrefs(
  { api, signal }: ChatContext,
  virtualAccountId: string,
  subjectType: ScopedPrefsSubject,
  subjectId: string,
): Promise<Dictionary> {
  return api.fetchScopedPrefs(signal.userId, virtualAccountId, subjectType, subjectId)
}

/** Merges these into the subject's settings and resolves with all of them. */
export async function patchScopedPrefs(
  chat: ChatContext,
  virtualAccountId: string,
  subjectType: ScopedPrefsSubject,
  subjectId: string,
  prefs: Dictionary,
): Promise<Dictionary> {
  const { api, signal } = chat
  const saved = await api.patchScopedPrefs(signal.userId, virtualAccountId, subjectType, subjectId, prefs)
  // Settled either way, because the settings are already saved. The friend graph is done before
  // the list starts to load.
  if (subjectType === 'friend_peer') await Promise.allSettled([loadFriendGraph(chat, virtualAccountId)])
  await Promise.allSettled([loadConversations(chat)])
  return saved
}

/** Shows the row in its new place at once. */
export async function setConversationPinned(
  chat: ChatContext,
  virtualAccountId: string,
  conversationLocalId: string,
  pinned: boolean,
): Promise<void> {
  const { api, signal, store } = chat
  const before = conversationRow(store, conversationLocalId)?.pinnedAt ?? null
  // The same value goes to the row and the server, and later tells whether the row still holds
  // this change.
  const pinnedAt = pinned ? new Date().toISOString() : null
  updateConversationLocal(chat, conversationLocalId, (row) => ({ ...row, pinnedAt }))
  try {
    await api.patchScopedPrefs(signal.userId, virtualAccountId, 'conversation', conversationLocalId, {
      [CONVERSATION_PINNED_PREF_KEY]: pinnedAt,
    })
  } catch (error) {
    // Whatever else has come into the list meanwhile stays.
    if (conversationRow(store, conversationLocalId)?.pinnedAt === pinnedAt) {
      // Only the pin is put back, and only while the row has this call's value, so a later pin
      // with another time is not undone.
      updateConversationLocal(chat, conversationLocalId, (row) => ({ ...row, pinnedAt: before }))
    }
    throw error
  }
  await Promise.allSettled([refreshConversations(chat, virtualAccountId)])
}

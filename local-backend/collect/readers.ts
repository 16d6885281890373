/*
 * Lets a character answer a notebook entry with a comment, after a pause in which the app is told
 * that somebody is thinking. `inviteReader` finds the character and prepares the words, `letRead`
 * runs the timing and stores the result, and `newComment` shapes the record. The words are made at
 * the end of the pause, from the comments that exist by then.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { findCharacter, type CharacterRecord } from '../domains/characters'
import { writeReply } from '../writer'
import { notebooksIn, type Entry } from './records'

const APP = 'radezazeravavu'
const LOOKS_MS = 1200
const WRITES_MS = 3600
export const MAX_COMMENTS = 10

/** The character who was invited reads the entry and writes below it; `said` is what they answer. */
export function inviteReader(backend: Backend, host: Entry, said: string, answered?: Entry): void {
  // When a comment is being answered, its own audience decides who reads, not that of the host
  // entry.
  const reader = findCharacter(backend, (answered ?? host).audienceCharacterId ?? '')
  if (!reader || !said.trim()) return
  const write = (earlier: string[]) => writeReply(reader, { said: [said], answered: earlier }).join(' ')
  // Without `answered` this passes undefined, and `more` falls back to an empty object. The
  // comment then hangs on the host alone, with no parent.
  letRead(backend, host, reader, write, answered && answerTo(answered))
}

/** The notebook shows that somebody is reading, until they have written. */
export function letRead(
  backend: Backend,
  host: Entry,
  reader: CharacterRecord,
  write: (earlier: string[]) => string,
  more: Partial<Entry> = {},
): void {
  const tell = (commandType: string, payload: Record<string, unknown>) =>
    backend.hub.command(host.userId, { appId: APP, commandType, payload })
  // Start and stop carry the same ticket, so that the two can be matched when several readers are
  // busy in one notebook.
  const ticket = { conversationLocalId: host.folderId, ticketId: randomUUID() }
  backend.later(LOOKS_MS, () => tell(`${APP}.npc_thinking_start`, ticket))
  // Both pauses count from the call, so this one is 1200 + 3600 = 4800 ms and the thinking shows
  // for 3600 ms.
  backend.later(LOOKS_MS + WRITES_MS, () => {
    // Sent before the checks below, so the sign of thinking ends even if no comment gets written.
    tell(`${APP}.npc_thinking_stop`, ticket)
    const { entries } = notebooksIn(backend)
    const comments = entries.filter(({ hostItemId }) => hostItemId === host.id)
    // Things may have changed during the pause: the entry or the character may be gone, or other
    // readers may have filled the ten places. `includes` compares by identity, so a host that was
    // replaced by a copy counts as gone.
    if (!entries.includes(host) || reader.deletedAt || comments.length >= MAX_COMMENTS) return
    const comment = newComment(host, write(comments.map(({ bodyText }) => bodyText)), {
      relatedCharacterId: reader.id,
      relatedCharacterName: reader.displayName,
      ...more,
    })
    entries.push(comment)
    backend.state.changed()
    tell('collection.item.updated', { folderId: comment.folderId, itemId: comment.id })
  })
}

/** Names whom a comment answers. */
export const answerTo = ({ id, relatedCharacterName = '' }: Entry) => ({
  parentCommentItemId: id,
  parentCommentAuthorName: relatedCharacterName,
})

/**
 * Builds the record without storing it; the caller has to push it and report the change. `more` is
 * spread last and so can override any default above it.
 */
export function newComment(host: Entry, bodyText: string, more: Partial<Entry>): Entry {
  const now = new Date().toISOString()
  return {
    id: randomUUID(),
    userId: host.userId,
    account: host.account,
    folderId: host.folderId,
    contentType: 'comment',
    sourceAppId: APP,
    sourceKind: 'comment',
    sourceRef: '',
    title: null,
    bodyText,
    media: [],
    occurredAt: now,
    createdAt: now,
    hostItemId: host.id,
    ...more,
  }
}

/*
 * Fills a user's default notebook with made-up entries and comments, and lets a character comment
 * on a chosen entry. Both work for the persona that `firstFriendOf` returns, whose account
 * together with the user id marks the owner of the entries.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { charactersOf } from '../domains/characters'
import { ApiFailure } from '../http'
import { firstFriendOf } from '../people/first-friend'
import { firstAppearance } from './first-appearance'
import { pastEntry } from './past-entries'
import { letRead, newComment } from './readers'
import { entriesOf, foldersOf, notebooksIn, type Entry } from './records'

const DAYS = 90
const MOST = 5000

/** Fills the first notebook with entries of every kind, over the last three months. */
export function fillNotebook(backend: Backend, userId: string, given: number) {
  const { persona } = firstFriendOf(backend, userId)
  const owner = { userId, account: persona.virtualAccountId }
  const folder = foldersOf(backend, owner).find(({ isDefault }) => isDefault)!
  // Zero or something that isn't a number gives 40, a negative number gives 1, and 9000 is cut to
  // 5000.
  const count = Math.max(1, Math.min(MOST, Math.trunc(given) || 40))
  const people = charactersOf(backend, userId)
  // An unknown or missing name gives undefined, which adds nothing when spread into an entry.
  const relatedTo = (name?: string) => {
    const found = people.find(({ displayName }) => displayName === name)
    return found && { relatedCharacterId: found.id, relatedCharacterName: found.displayName }
  }
  const entries = Array.from({ length: count }, (_, index): Entry => {
    // Spaced evenly, oldest first: with a count of 3 the entries lie 90, 60 and 30 days back.
    const at = new Date(Date.now() - ((count - index) / count) * DAYS * 86_400_000).toISOString()
    // `by` is only a name to look up and is kept out of the entry; the rest is spread last, so it
    // overrides the defaults below.
    const { by, ...content } = pastEntry(index, at)
    return {
      id: randomUUID(),
      ...owner,
      folderId: folder.id,
      contentType: 'text',
      sourceRef: randomUUID(),
      title: null,
      bodyText: '',
      media: [],
      occurredAt: at,
      createdAt: at,
      appearance: firstAppearance(index),
      ...relatedTo(by),
      ...content,
    }
  })
  const said = [
    ['林夏', '这一天我也记得。'],
    ['Mia', 'I remember this one! You laughed so hard that the tea went cold.'],
  ] as const
  // The first entry gets two comments and the second gets ten, with the two speakers taking turns.
  const comments = entries.slice(0, 2).flatMap((host, index) =>
    Array.from({ length: index ? 10 : 2 }, (_, each) => {
      const [name, body] = said[each % said.length]!
      return newComment(host, body, relatedTo(name) ?? {})
    }),
  )
  // Comments are kept in the same list as entries, but the returned ids leave them out.
  notebooksIn(backend).entries.push(...entries, ...comments)
  backend.state.changed()
  return { folderId: folder.id, itemIds: entries.map(({ id }) => id) }
}

/** 林夏 reads an entry and writes this below it. */
export function commentInNotebook(backend: Backend, userId: string, itemId: string, body: string) {
  const { friend, persona } = firstFriendOf(backend, userId)
  const owner = { userId, account: persona.virtualAccountId }
  const host = entriesOf(backend, owner).find(({ id }) => id === itemId)
  if (!host) throw new ApiFailure(404, 'collection_item_not_found')
  letRead(backend, host, friend, () => body)
}

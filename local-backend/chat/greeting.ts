/*
 * Has a new friend's opening lines said one after another after a short delay; the default lines
 * are picked when greetSoon is called, not when the delay ends.
 */
import type { Backend } from '../context'
import type { CharacterRecord } from '../domains/characters'
import { firstWordsOf } from '../people/first-words'
import { sayLine } from './language-gate'
import type { Conversation } from './records'

/** Whoever has just become a friend writes first. */
export function greetSoon(
  backend: Backend,
  conversation: Conversation,
  friend: CharacterRecord,
  lines = firstWordsOf(friend),
): void {
  backend.later(1200, () => {
    for (const line of lines) sayLine(backend, conversation, friend, line)
  })
}

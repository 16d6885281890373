/*
 * Keeps reminders until they are due and switches the voice settings of characters. A told
 * sentence that reads as a reminder is stored and given a timer; when it is due, the character
 * says a line, and the reminder either moves to its next time or goes. Timers are not part of the
 * state, so reminders already stored get theirs when the domain is created.
 */
import { sayLine } from '../chat/language-gate'
import { chatIn, type Conversation } from '../chat/records'
import { nextTime, readReminder, type Reminder } from '../chat/reminder-sentence'
import { onSmallCommand, onTold, type Told } from '../chat/small-commands'
import type { CreateDomain } from '../context'
import { REMINDERS } from '../people/command-answers'
import { findCharacter, onPeopleGone, type CharacterRecord } from './characters'
import { mayWrite } from './friends'

interface StoredReminder extends Reminder {
  /**
   * Ids rather than records, so that both people are looked up afresh when the reminder is due.
   */
  conversationLocalId: string
  characterId: string
}

/** Timers of the server can't wait for weeks. */
const LONGEST_WAIT_MS = 24 * 60 * 60 * 1000

const oneOf = (lines: readonly string[]): string => lines[Math.floor(Math.random() * lines.length)] ?? ''

/** What characters do when the user asks by a small command, where no other domain does it. */
export const smallCommands: CreateDomain = (backend) => {
  const state = backend.state.slice('reminders', () => ({ reminders: [] as StoredReminder[] }))

  // Null means that nobody can speak any more: the chat or character is gone, or writing is no
  // longer allowed.
  function peopleOf(reminder: StoredReminder): [Conversation, CharacterRecord] | null {
    const conversation = chatIn(backend).conversations[reminder.conversationLocalId]
    const character = findCharacter(backend, reminder.characterId)
    if (!conversation || !character || character.deletedAt) return null
    return mayWrite(backend, conversation) ? [conversation, character] : null
  }

  function wait(reminder: StoredReminder): void {
    // A reminder three days off wakes daily and waits again; one that is overdue waits 0 ms.
    backend.later(Math.min(LONGEST_WAIT_MS, Math.max(0, reminder.at - Date.now())), () => {
      // Compares by identity: a reminder dropped during the wait is no longer in the list and
      // stays silent.
      if (!state.reminders.includes(reminder)) return
      if (!backend.settings.instant && Date.now() < reminder.at) return wait(reminder)
      const people = peopleOf(reminder)
      if (people) sayLine(backend, ...people, oneOf(REMINDERS).replace('{what}', reminder.what))
      // No people or no next time both end the reminder below.
      const next = people && nextTime(reminder)
      if (next) reminder.at = next
      else state.reminders.splice(state.reminders.indexOf(reminder), 1)
      backend.state.changed()
      // In instant mode the due check above holds nothing back, so a repeating reminder is kept
      // but gets no new timer here.
      if (next && !backend.settings.instant) wait(reminder)
    })
  }
  for (const reminder of state.reminders) wait(reminder)
  onPeopleGone(backend, () => {
    state.reminders = state.reminders.filter(peopleOf)
    backend.state.changed()
  })

  onTold(backend, ({ text, character, conversation }) => {
    const reminder = readReminder(text)
    if (!reminder) return
    const { conversationLocalId } = conversation
    const stored = { ...reminder, conversationLocalId, characterId: character.id }
    state.reminders.push(stored)
    backend.state.changed()
    wait(stored)
  })

  // Leaving out the second flag keeps the character's value: voice_request allows voice without
  // touching whether it is voice only.
  const setVoice =
    (wechatVoiceEnabled: boolean, isVoiceOnly?: boolean) =>
    ({ character }: Told) => {
      Object.assign(character, { wechatVoiceEnabled, isVoiceOnly: isVoiceOnly ?? character.isVoiceOnly })
      backend.state.changed()
    }
  onSmallCommand(backend, 'voice_request', setVoice(true))
  onSmallCommand(backend, 'voice_only', setVoice(true, true))
  onSmallCommand(backend, 'voice_restore', setVoice(true, false))
  onSmallCommand(backend, 'voice_disable', setVoice(false, false))

  return {}
}

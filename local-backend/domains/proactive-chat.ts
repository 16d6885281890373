/*
 * Lets one npc friend open the conversation some time after a user connects. The connection
 * schedules a single delayed check, which first looks at the user's global switch and quiet hours
 * and then goes through the characters in order. The first one that is enabled, a friend, not
 * blocked and silent for long enough writes its opening, and the check ends there.
 */
import { openDirectConversation } from '../chat/delivery'
import { sayLine } from '../chat/language-gate'
import { messagesIn } from '../chat/records'
import type { CreateDomain } from '../context'
import { openingOf } from '../writer'
import { activePersonaOf, charactersOf } from './characters'
import { areFriends, assertNotBlocked } from './friends'
import { isQuietNow, proactiveSettingOf, proactiveSettingsOf } from './proactive-settings'

const PAUSE_MS = 90_000
const HOUR_MS = 3_600_000
/** After how many hours of silence somebody writes, by how often they like to. */
const SILENCE_HOURS = [72, 24, 8, 4, 1]
const DEFAULT_TIER = 3

/** Whoever may write first does so, some time after the user has come. */
export const proactiveChat: CreateDomain = (backend) => {
  // Users whose check is still pending, so that reconnecting during the pause schedules no second
  // one.
  const expected = new Set<string>()

  function write(userId: string): void {
    const persona = activePersonaOf(backend, userId)
    const settings = proactiveSettingsOf(backend, userId)
    if (!persona || !settings.globalEnabled || isQuietNow(settings)) return
    const mine = persona.virtualAccountId
    for (const character of charactersOf(backend, userId)) {
      const { enabled, frequencyTier } = proactiveSettingOf(backend, character)
      const theirs = character.virtualAccountId
      if (character.characterType !== 'npc' || !enabled || !areFriends(backend, mine, theirs)) continue
      const conversation = openDirectConversation(backend, mine, theirs)
      const last = messagesIn(backend, conversation.conversationLocalId).at(-1)
      const silence = Date.now() - Date.parse(last?.createdAt ?? conversation.createdAt)
      // Tiers count from 1, hence the minus one: a tier of null becomes 3, which picks 8 hours or
      // 28,800,000 ms. Silence runs from the last message of either side, or from the
      // conversation's creation if it has none.
      if (silence < (SILENCE_HOURS[(frequencyTier ?? DEFAULT_TIER) - 1] ?? 0) * HOUR_MS) continue
      try {
        // A block shows itself as a throw, and here it just means trying the next character.
        assertNotBlocked(backend, mine, theirs)
      } catch {
        continue
      }
      const answered = messagesIn(backend, conversation.conversationLocalId).map(({ body }) => body)
      for (const line of openingOf(character, { answered })) sayLine(backend, conversation, character, line)
      return
    }
  }

  return {
    connected(userId) {
      if (backend.settings.instant || expected.has(userId)) return
      expected.add(userId)
      backend.later(PAUSE_MS, () => {
        // Removed before writing, so an error in write cannot keep the user from being scheduled
        // again.
        expected.delete(userId)
        write(userId)
      })
    },
  }
}

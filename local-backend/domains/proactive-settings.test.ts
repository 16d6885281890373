/*
 * Checks quiet hours as a pure function of settings and time, and then runs a whole life with fake
 * timers to see a friend write first. The second test shares one settings slice with the domain
 * and changes it midway to stop further messages.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { openDirectConversation } from '../chat/delivery'
import { messagesIn } from '../chat/records'
import { addCharacter, setActivePersona } from './characters'
import { createFakeBackend } from './fake-backend'
import { befriend } from './friends'
import { living } from './living'
import { isQuietNow, proactiveSettings } from './proactive-settings'

// Runs even when a test fails, so the fake clock cannot leak into the next one.
afterEach(() => vi.useRealTimers())

// Shanghai is eight hours ahead of UTC, so 15:30 there reads 23:30 and lies in the span across
// midnight, while 22:00 reads 06:00 and shows that the end is exclusive.
test.each([
  ['23:00', '06:00', '2026-05-01T15:30:00Z', true],
  ['23:00', '06:00', '2026-05-01T22:00:00Z', false],
  ['12:00', '14:00', '2026-05-01T05:00:00Z', true],
  ['12:00', '14:00', '2026-05-01T15:30:00Z', false],
])('from %s to %s in Shanghai, %s is quiet: %s', (start, end, now, isQuiet) => {
  const settings = {
    quietHoursEnabled: true,
    quietHours: { start, end },
    quietHoursTimezone: 'Asia/Shanghai',
  }
  expect(isQuietNow(settings as Parameters<typeof isQuietNow>[0], new Date(now))).toBe(isQuiet)
})

test('a friend who has been left alone writes first, unless the user does not want it', () => {
  vi.useFakeTimers({ now: Date.parse('2026-05-01T04:00:00Z') })
  const { backend, userId } = createFakeBackend(proactiveSettings)
  const life = living(backend)
  const person = (characterType: 'persona' | 'npc', displayName: string) =>
    addCharacter(backend, { ownerUserId: userId, characterType, displayName })
  const [me, friend] = [person('persona', '小满'), person('npc', '周屿')]
  setActivePersona(backend, userId, me.id)
  befriend(backend, me, friend)
  // The name must match the slice in the settings domain, since proactiveSettingsOf reads what is
  // written here.
  const settings = backend.state.slice('proactiveSettings', () => ({ byUser: {} as Record<string, object> }))
  settings.byUser[userId] = { quietHoursEnabled: false }
  const chat = openDirectConversation(backend, me.virtualAccountId, friend.virtualAccountId)
  const said = () => messagesIn(backend, chat.conversationLocalId).length
  life.connected?.(userId)
  // Connecting alone says nothing; the message has to come from a timer.
  expect(said()).toBe(0)
  vi.advanceTimersByTime(40 * 60_000)
  const first = said()
  expect(first).toBeGreaterThan(0)
  // Replaces the whole entry, so the quiet hours are switched off again to leave globalEnabled as
  // the one difference.
  settings.byUser[userId] = { quietHoursEnabled: false, globalEnabled: false }
  vi.advanceTimersByTime(24 * 3_600_000)
  expect(said()).toBe(first)
  vi.clearAllTimers()
})

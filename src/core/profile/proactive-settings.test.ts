/*
 * Pins down how the normalizers read missing, partial and oddly typed values from the server.
 */
import { expect, test } from 'vitest'
import {
  normalizeProactiveMessageCharacterSetting,
  normalizeProactiveMessageSettings,
} from './proactive-settings'

test('a server that says nothing leaves the defaults, and half a period is none', () => {
  expect(normalizeProactiveMessageSettings(null)).toMatchObject({
    globalEnabled: false,
    jianmianGlobalEnabled: true,
    autoMemoryEnabled: true,
    quietHours: null,
    suggestedQuietHours: { start: '23:00', end: '06:00' },
  })
  const half = { start: '22:00', end: '' }
  // The same half period gives null for the user's own hours but the default for the suggested
  // ones, which may not be null.
  expect(normalizeProactiveMessageSettings({ quietHours: half, suggestedQuietHours: half })).toMatchObject({
    quietHours: null,
    suggestedQuietHours: { start: '23:00', end: '06:00' },
  })
})

// The text '3' becomes the number 3, while 2.5 and true match no tier. An absent choice and a null
// one both read as null.
test.each([
  [{ frequencyTier: '3', voiceCallEnabled: false }, 3, false],
  [{ frequencyTier: 2.5 }, null, null],
  [{ frequencyTier: true, voiceCallEnabled: null }, null, null],
])('of %o a tier of %s and a choice of %s are read', (raw, frequencyTier, voiceCallEnabled) => {
  // The raw values carry no id, so the one passed in is used.
  expect(normalizeProactiveMessageCharacterSetting(raw, 'c')).toMatchObject({
    characterId: 'c',
    frequencyTier,
    voiceCallEnabled,
  })
})

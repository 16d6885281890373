/*
 * Checks that the settings kept on the device are trimmed, read without regard to case, and passed
 * over when storage throws.
 */
import { expect, test } from 'vitest'
import { isVoiceCallSpecialOpeningEnabled, resolveRealtimeVoiceBase } from './voice-call-settings'

const holding = (value: string | null) => ({ getItem: () => value })
const broken = {
  getItem(): string | null {
    throw new Error('no storage')
  },
}

test('the special opening is on unless it was turned off', () => {
  const cases = [' OFF ', '0', 'false', 'maybe', '', null]
  expect(cases.map((value) => isVoiceCallSpecialOpeningEnabled(holding(value)))).toEqual([
    false,
    false,
    false,
    true,
    true,
    true,
  ])
  expect(isVoiceCallSpecialOpeningEnabled(broken)).toBe(true)
})

test('the address set on the device comes first', () => {
  expect(resolveRealtimeVoiceBase('https://a.test/', holding(' https://b.test// '))).toBe('https://b.test')
  expect(resolveRealtimeVoiceBase('https://a.test/', broken)).toBe('https://a.test')
  expect(() => resolveRealtimeVoiceBase(' ', holding(null))).toThrow('realtime_voice_base_required')
})

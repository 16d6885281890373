/*
 * Checks the words, dates and colours that letters are shown with. The clock stands still at ten
 * minutes before midnight, which separates counting hours from counting calendar days. Inputs are
 * small letters with only the fields that matter, and the expected labels are written out in full.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_PAPER_APPEARANCE } from '../data/letter-appearance'
import type { Letter } from '../data/letter-records'
import { letterCapsuleCountdown } from './capsule-countdown'
import {
  letterCounterpartName,
  letterDateLabel,
  letterReaderView,
  letterSalutation,
  letterSignatureName,
} from './letter-words'
import { envelopeAppearanceStyle, paperAppearanceStyle, shadeHexColor } from './paper-style'

/**
 * Months count from 0, so this is 22 December, 23:50 local time.
 */
const now = new Date(2026, 11, 22, 23, 50).getTime()
beforeEach(() => vi.useFakeTimers({ now }))
afterEach(() => vi.useRealTimers())

const letter = (more: Partial<Letter>): Letter => ({
  letterPublicId: 'a',
  createdAt: '2026-12-01T01:00:00Z',
  mailboxKey: 'normal',
  direction: 'npc_to_mask',
  ...more,
})
/**
 * Takes local time and gives ISO text, so the calendar days hold in every time zone.
 */
const at = (...parts: [number, number, number, number?, number?]) => new Date(...parts).toISOString()

// 90 seconds are 1.5 minutes, rounded up to 2, and change after the odd 30 seconds; at exactly two
// minutes a full minute remains. Tomorrow 00:30 is 40 minutes away but already the next day, and
// the label changes at midnight, in 600,000 ms. 26 January 2028 is 400 days away: 4000 / 365
// rounds to 11, which gives 1.1 years.
test.each([
  ['90 seconds', new Date(now + 90_000).toISOString(), '2分钟后开启', 30_000],
  ['two minutes', new Date(now + 120_000).toISOString(), '2分钟后开启', 60_000],
  ['soon, but tomorrow', at(2026, 11, 23, 0, 30), '1天后开启', 600_000],
  ['a year', at(2027, 11, 22), '365天后开启', 600_000],
  ['more than a year', at(2028, 0, 26), '1.1年后开启', 600_000],
  ['two years', at(2028, 11, 21), '2年后开启', 600_000],
  ['no time', undefined, '未设置开启时间', Infinity],
  ['the past', at(2026, 11, 1), '', Infinity],
])('how long until a capsule opens: %s', (_, deliverAt, label, nextChangeIn) => {
  expect(letterCapsuleCountdown(letter({ deliverAt }), now)).toEqual({ label, nextChangeIn })
})

test('the moment of unlocking counts, whatever the clocks say', () => {
  // By deliverAt it would open tomorrow, but refreshAt passed a millisecond ago and decides.
  const late = letter({ deliverAt: at(2026, 11, 23, 5), refreshAt: now - 1 })
  expect(letterCapsuleCountdown(late, now).label).toBe('')
})

test('names and dates on a letter', () => {
  expect([letterDateLabel(now, true), letterDateLabel(at(2026, 11, 21), true)]).toEqual(['今天', '昨天'])
  expect([letterDateLabel(at(2026, 2, 5), true), letterDateLabel(at(2026, 2, 5))]).toEqual([
    '3月5日',
    '2026.03.05',
  ])
  expect(letterSalutation(letter({ recipientName: ' 小满 ' }))).toBe('致 小满')
  // An empty signatureName is a choice and wins over the signature.
  expect(letterSignatureName(letter({ signatureName: '', signature: '夏' }))).toBe('')
  expect(letterSignatureName(letter({ senderName: '林夏' }))).toBe('林夏')
  expect(letterCounterpartName(letter({ selfAddressed: true, targetAge: 30 }))).toBe('30岁的自己')
  expect(letterCounterpartName(letter({ selfAddressed: true, targetAge: 30, salutation: '嗨' }))).toBe(
    '30岁的未署名',
  )
  expect(letterReaderView(letter({ locked: true }))).toBe('cover')
  // An open letter with an empty text is an error, not an empty page.
  expect(() => letterReaderView(letter({ paperBody: '' }))).toThrow('letter_unreadable')
})

test('paper and envelope in their own colours', () => {
  const ruled = { ...DEFAULT_PAPER_APPEARANCE, lines: 'ruled' as const, lineOpacity: 0.5, decoration: 'moon' }
  const style = paperAppearanceStyle(ruled, false, 'fixed', true)
  // Opacity 0.5 becomes the hex pair 80 at the end of the line colour.
  expect(style['--letter-paper-surface']).toContain('var(--la-night-paper-rule,#b6b0a280)')
  expect(style['--letter-paper-line-height']).toBe('32px')
  expect(style['--la-paper-pattern']).toContain('data:image/svg+xml')
  expect(paperAppearanceStyle(null)).toEqual({})
  // Positive goes towards white, negative towards black: half of 0x80 is 0x40, and halfway from
  // 0x80 to 0xff is 0xc0.
  expect([shadeHexColor('#804020', 0.5), shadeHexColor('#804020', -0.5)]).toEqual(['#c0a090', '#402010'])
  expect(envelopeAppearanceStyle({ version: 1, skinKey: 'a', sealKey: 'a', color: null })).toEqual({})
})

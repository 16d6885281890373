/*
 * Tests parts of the reader without mounting its page: splitting text into paragraphs, the text a
 * capsule shows, what goes into the notebook and which touches count as a tap. Letters come from
 * one builder with the defaults of a plain letter from a character, so a test names just the
 * fields it is about. The tap test builds its own elements and needs a DOM.
 */
import { expect, test, vi } from 'vitest'
import type { Letter } from '../data/letter-records'
import { letterParagraphs } from '../stage/letter-paragraphs'
import { isWithoutEcho, shownBody } from './letter-view'
import { letterCollectInput } from './tools/letter-collect-input'
import { useImmersiveTap } from './tools/use-immersive-tap'

const letter = (fields: Partial<Letter>): Letter => ({
  letterPublicId: 'l1',
  createdAt: '2026-01-01T00:00:00.000Z',
  mailboxKey: 'normal',
  direction: 'npc_to_mask',
  paperBody: '雨停了。',
  ...fields,
})

// A blank line parts paragraphs even with spaces or tabs in it, while a single break stays inside
// one. Empty text still gives one empty paragraph.
test.each([
  ['一\n \t\n二\n三', ['一', '二\n三']],
  ['一\r\n\r\n\r\n二\n', ['一', '二']],
  ['', ['']],
])('paragraphs of %j', (text, paragraphs) => {
  expect(letterParagraphs(text)).toEqual(paragraphs)
})

test('a due capsule shows its answer, and its own text only while the answer waits for the photo', () => {
  const capsule = letter({ mailboxKey: 'time_capsule', direction: 'mask_to_npc' })
  expect(shownBody(capsule, 'sent')).toBe('雨停了。')
  // No answer has come yet, but the capsule's own text is held back all the same.
  expect(shownBody(capsule, 'received')).toBe('')
  expect(shownBody({ ...capsule, photoReplyPending: true }, 'received')).toBe('雨停了。')
  expect(isWithoutEcho(capsule, 'received')).toBe(true)
  expect(isWithoutEcho({ ...capsule, replyWriting: true }, 'received')).toBe(false)
})

test('a letter goes into the notebook as it reads, translation and photo too', () => {
  const full = letter({
    senderName: ' 林夏 ',
    recipientName: '小满',
    translatedBody: 'The rain stopped.',
    peerCharacterId: 'c1',
    photo: { objectKey: 'k', url: '/k', width: 1, height: 1 },
  })
  // The signature keeps the spaces of senderName, while the related name is trimmed.
  expect(letterCollectInput(full)).toMatchObject({
    sourceRef: 'l1',
    bodyText: '致 小满\n\n雨停了。\n\n 林夏 ',
    zhTranslation: '致 小满\n\nThe rain stopped.\n\n 林夏 ',
    media: [{ kind: 'image', objectKey: 'k' }],
    relatedCharacterId: 'c1',
    relatedCharacterName: '林夏',
  })
  // Without names, the salutation and signature drop out together with their blank lines.
  expect(letterCollectInput(letter({}))).toMatchObject({ bodyText: '雨停了。' })
  expect(letterCollectInput({ ...full, selfAddressed: true })).not.toHaveProperty('relatedCharacterId')
  for (const unread of [{ locked: true }, { readable: false }, { sealed: true }, { paperBody: ' ' }]) {
    expect(letterCollectInput(letter(unread))).toBeNull()
  }
  // An explicit readable outweighs the seal.
  expect(letterCollectInput(letter({ sealed: true, readable: true }))).not.toBeNull()
})

test.each([
  ['a tap', '.letter-paper p', {}, 1],
  ['a second tap right after', '.letter-paper p', { detail: 2 }, 0],
  ['a drag', '.letter-paper p', { clientY: 9 }, 0],
  ['a long press', '.letter-paper p', { after: 400 }, 0],
  ['a button', '.letter-paper button', {}, 0],
  ['beside the paper', 'footer', {}, 0],
])(
  'immersive reading: %s',
  (_case, selector, { after = 100, ...fields }: Record<string, number>, toggles) => {
    const paper = document.createElement('div')
    paper.className = 'letter-paper'
    paper.append(document.createElement('p'), document.createElement('button'))
    // Replaces what the case before left in the body, so the selector finds only the new elements.
    document.body.replaceChildren(paper, document.createElement('footer'))
    const toggle = vi.fn()
    const tap = useImmersiveTap(toggle)
    const at = { clientX: 0, clientY: 0 }
    tap.pointerdown({ ...at, isPrimary: true, timeStamp: 0 } as PointerEvent)
    const target = document.querySelector(selector)
    // By default the click comes 100 ms after the press, at the same spot. The fields of a case
    // are spread last and win: 9 px is beyond the slop of 8, and 400 ms beyond the limit of 350.
    tap.click({ ...at, detail: 1, timeStamp: after, target, ...fields } as unknown as MouseEvent)
    expect(toggle).toHaveBeenCalledTimes(toggles)
  },
)

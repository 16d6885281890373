/*
 * Defines the stickers that come with the app, as descriptions of a drawing rather than as image
 * files. Small builders put together the id, the meaning and the art, and from them come two
 * themed packs and a row of singles. Covers and answers refer to stickers by id alone, as plain
 * strings the compiler does not check, so renaming a sticker means following its id through the
 * whole file.
 */
import type { StickerArt } from '../art/stickers'

export interface OfficialSticker {
  /**
   * Has to be unique across packs and singles, because `STICKER_ANSWERS` points into both without
   * saying which.
   */
  id: string
  /**
   * What the sticker says, in words; the art itself carries no text.
   */
  semanticText: string
  art: StickerArt
}

export interface OfficialPack {
  id: string
  title: string
  /** Shown for the whole pack; one that sits still. */
  coverStickerId: string
  stickers: OfficialSticker[]
}

/**
 * Takes the full id as it stands, while `bun` and `peach` below add their prefix first.
 */
const sticker = (id: string, semanticText: string, art: StickerArt): OfficialSticker => ({
  id,
  semanticText,
  art,
})
/**
 * Without the body, since `bun` and `peach` each set their own; a mood that brings one along is
 * rejected by the compiler.
 */
type Mood = Omit<StickerArt, 'body'>
/**
 * `bun('hi', …)` yields the id 'bun-hi' on a body of 'toast'. References elsewhere need the
 * prefixed form.
 */
const bun = (id: string, said: string, mood: Mood) => sticker(`bun-${id}`, said, { body: 'toast', ...mood })
const peach = (id: string, said: string, mood: Mood) =>
  sticker(`peach-${id}`, said, { body: 'peach', ...mood })

/**
 * Both covers, 'bun-love' and 'peach-thanks', name a sticker of their own pack that has no
 * `moves`. Giving one of them a movement would break the rule that a cover sits still.
 */
export const OFFICIAL_PACKS: OfficialPack[] = [
  {
    id: 'bun',
    title: '小面包',
    coverStickerId: 'bun-love',
    stickers: [
      bun('hi', '你好呀', { eyes: 'dots', mouth: 'smile', arms: 'hello', things: ['sparks'], moves: 'sway' }),
      bun('happy', '开心', { eyes: 'happy', mouth: 'laugh', arms: 'up', moves: 'jump' }),
      bun('love', '喜欢你', { eyes: 'happy', mouth: 'cat', arms: 'together', things: ['heart', 'hearts'] }),
      bun('wow', '哇', { eyes: 'shining', mouth: 'laugh', arms: 'cheeks', things: ['sparks'] }),
      bun('awkward', '尴尬', { eyes: 'aside', mouth: 'wobbly', things: ['sweat'] }),
      bun('cry', '呜呜', {
        eyes: 'squeezed',
        mouth: 'sad',
        arms: 'down',
        things: ['tears'],
        moves: 'shiver',
      }),
      bun('sleep', '晚安', { eyes: 'asleep', mouth: 'cat', things: ['blanket', 'sleep'], tilt: -4 }),
      bun('speechless', '无语', { eyes: 'wide', mouth: 'flat', things: ['dots'] }),
    ],
  },
  {
    id: 'peach',
    title: '桃桃',
    coverStickerId: 'peach-thanks',
    stickers: [
      peach('morning', '早安', { eyes: 'happy', mouth: 'smile', arms: 'up', things: ['sun'], moves: 'bob' }),
      peach('thanks', '谢谢', {
        eyes: 'happy',
        mouth: 'smile',
        arms: 'together',
        things: ['flower'],
        tilt: 5,
      }),
      peach('ok', '好的', { eyes: 'dots', mouth: 'laugh', arms: 'hello', tilt: -4 }),
      peach('question', '真的吗', {
        eyes: 'wide',
        mouth: 'oh',
        arms: 'cheeks',
        things: ['question'],
        tilt: -6,
      }),
      peach('angry', '哼', {
        eyes: 'cross',
        mouth: 'pout',
        arms: 'hips',
        things: ['steam'],
        moves: 'shiver',
      }),
      peach('cheer', '加油', {
        eyes: 'dots',
        mouth: 'laugh',
        arms: 'up',
        things: ['flag'],
        moves: 'jump',
      }),
      peach('miss', '想你了', { eyes: 'wet', mouth: 'wobbly', arms: 'together', things: ['heart'] }),
      peach('tired', '好累', {
        eyes: 'asleep',
        mouth: 'wobbly',
        arms: 'down',
        things: ['gloom', 'sweat'],
        tilt: 9,
      }),
    ],
  },
]

/**
 * These share no body, so they call `sticker` directly and write out the 'single-' prefix
 * themselves.
 */
export const OFFICIAL_SINGLES: OfficialSticker[] = [
  sticker('single-heart', '爱你', {
    body: 'heart',
    eyes: 'happy',
    mouth: 'cat',
    things: ['sparks'],
    moves: 'bob',
  }),
  sticker('single-cup', '喝杯咖啡', { body: 'cup', eyes: 'happy', mouth: 'smile' }),
  sticker('single-cake', '生日快乐', { body: 'cake', eyes: 'happy', mouth: 'laugh', things: ['sparks'] }),
  sticker('single-star', '你最棒', { body: 'star', eyes: 'shining', mouth: 'smile' }),
  sticker('single-cloud', '抱抱', { body: 'cloud', eyes: 'dots', mouth: 'cat', things: ['hearts'] }),
  sticker('single-sprout', '慢慢来', { body: 'sprout', eyes: 'dots', mouth: 'smile' }),
]

/** What a friend sends back, by what the user's sticker or words say. */
export const STICKER_ANSWERS: [said: RegExp, stickerId: string][] = [
  [/晚安|睡/, 'bun-sleep'],
  [/早/, 'peach-morning'],
  [/呜|哭|累|难过|伤心/, 'single-cloud'],
  [/爱|喜欢|想你/, 'single-heart'],
  [/谢/, 'peach-ok'],
  [/哼|无语|生气/, 'bun-awkward'],
  [/加油|棒/, 'single-star'],
  [/你好|在吗/, 'bun-hi'],
  [/[?？]|真的/, 'peach-question'],
]
/**
 * Belongs to no pattern: words like 开心 match none of those above. The patterns also overlap, as
 * 早点睡 fits both the first and the second, so their order matters to a search that stops at the
 * first hit.
 */
export const STICKER_ANSWER = 'bun-happy'

/*
 * Tests the cache of backgrounds and surface appearances, its record in local storage, the
 * backgrounds of conversations, and the loading of images. `resetAppearanceRuntime` stands for a
 * restart: it empties the memory and leaves the record, which `hydrateAppearanceRuntime` then
 * reads for one user and character. A fake `Image` keeps a list of the pictures asked for and lets
 * a test decide when one loads or fails.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  backgroundCacheKey,
  getRuntimeBackground,
  getSurfaceAppearance,
  hasRuntimeBackground,
  hydrateAppearanceRuntime,
  resetAppearanceRuntime,
  setRuntimeBackground,
  setSurfaceAppearance,
} from './appearance-runtime'
import { loadImageOnce, preloadAppearanceImages } from './background-images'
import {
  applyDefaultChatBackground,
  getConversationBackground,
  hasConversationBackground,
  markConversationBackgroundWrite,
  refreshConversationBackground,
  setConversationBackgroundCache,
  type ConversationBackgroundRequest,
} from './conversation-background'

let images: { src: string; emit: (event: string) => void }[]

beforeEach(() => {
  images = []
  vi.stubGlobal(
    'Image',
    class {
      src = ''
      listeners: Record<string, () => void> = {}
      constructor() {
        // The copy is made before `src` is assigned, so the getter below reads the live value.
        // `emit` looks up its listener only when called, so one added later is found as well.
        images.push({ ...this, emit: (event) => this.listeners[event]?.() })
        Object.defineProperty(images.at(-1), 'src', { get: () => this.src })
      }
      addEventListener(event: string, listener: () => void) {
        this.listeners[event] = listener
      }
    },
  )
  localStorage.clear()
  resetAppearanceRuntime()
})

const KEY = 'corvane_presentation_v1:u:c'
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null')
const desktop = backgroundCacheKey('c', 'shell.desktop')

test('what a persona showed last comes back at the next start', () => {
  setRuntimeBackground(desktop, 'unbound')
  // Before hydration there is no owner to store the record under, so the background stays in
  // memory only.
  expect(stored(), 'nobody is signed in').toBeNull()
  hydrateAppearanceRuntime('u', 'c')
  setRuntimeBackground(desktop, ' sea.jpg ')
  setConversationBackgroundCache('c', '1', '')
  setSurfaceAppearance('c', 'wechat.chat', { face: 'image: cat.png ' })
  setSurfaceAppearance('c', 'shell.icons', { lost: 'yes' })

  resetAppearanceRuntime()
  expect(hasRuntimeBackground(desktop)).toBe(false)
  hydrateAppearanceRuntime('u', 'c')
  expect(getRuntimeBackground(desktop)).toBe('sea.jpg')
  // An empty background is a known answer, "none", and differs from a conversation about which
  // nothing is known.
  expect([hasConversationBackground('c', '1'), getConversationBackground('c', '1')]).toEqual([true, ''])
  expect(getSurfaceAppearance('c', 'wechat.chat')).toEqual({ face: 'image: cat.png ' })
  // The values of this surface don't survive the restart, unlike those of the chat above.
  expect(getSurfaceAppearance('c', 'shell.icons')).toBeNull()
  // Over both starts each picture is asked for once, and the address is taken out of the `image:`
  // value without its spaces.
  expect(images.map(({ src }) => src)).toEqual(['sea.jpg', 'cat.png'])
})

test('a record of another form or owner is ignored, one of the first scheme loses its conversations', () => {
  // This record has no `wechatConversationBackgroundEpoch`, which marks it as one of the first
  // scheme.
  const record = {
    version: 1,
    userId: 'u',
    characterId: 'c',
    appearance: {},
    backgrounds: { 'shell.desktop': 'sea.jpg', 'wechat.conversation::1': 'old.jpg' },
  }
  // Each change spoils one thing: the version, the owner, or the backgrounds, which must not be an
  // array.
  for (const wrong of [{ version: 2 }, { userId: 'x' }, { backgrounds: [] }]) {
    localStorage.setItem(KEY, JSON.stringify({ ...record, ...wrong }))
    resetAppearanceRuntime()
    hydrateAppearanceRuntime('u', 'c')
    expect(hasRuntimeBackground(desktop)).toBe(false)
  }
  localStorage.setItem(KEY, JSON.stringify(record))
  resetAppearanceRuntime()
  hydrateAppearanceRuntime('u', 'c')
  expect([getRuntimeBackground(desktop), hasConversationBackground('c', '1')]).toEqual(['sea.jpg', false])
  // The record is rewritten with the epoch at once, so conversations stored from now on are kept
  // at the next start.
  expect(stored()).toMatchObject({
    wechatConversationBackgroundEpoch: 1,
    backgrounds: { 'shell.desktop': 'sea.jpg' },
  })
})

test('conversations without their own background follow the default', () => {
  const show = (id: string, url: string) => setConversationBackgroundCache('c', id, url)
  show('inherits', 'a.jpg')
  show('own', 'mine.jpg')
  // The list names the backgrounds that count as inherited. `a.jpg` is in it and gives way to
  // `b.jpg`; `mine.jpg` isn't and stays.
  applyDefaultChatBackground('c', ['a.jpg'], 'b.jpg')
  const shown = ['inherits', 'own'].map((id) => getConversationBackground('c', id))
  expect(shown).toEqual(['b.jpg', 'mine.jpg'])
  expect(hasConversationBackground('c', 'never seen')).toBe(false)
})

/**
 * Builds a request whose library always has a default. `own` overrides the empty answer for the
 * conversation, and the spaces around `legacy` check that it gets trimmed.
 */
const request = (
  conversationLocalId: string,
  own: { inherited: boolean; wallpaperId?: string; imageUrl?: string },
  legacy = '',
): ConversationBackgroundRequest => ({
  characterId: 'c',
  virtualAccountId: 'v',
  conversationLocalId,
  themeLibrary: {
    getBackgroundPreference: async () => ({ wallpaperId: 'd', imageUrl: 'default.jpg' }),
    getScopedBackgroundPreference: async () => ({ wallpaperId: null, imageUrl: null, ...own }),
  },
  wechat: { fetchScopedPrefs: async () => ({ 'rerazozivuriv.chatBackgroundUrl': ` ${legacy} ` }) },
})

// All three cases have the old setting and a default on offer, so they show the order: an own
// wallpaper first, then the old setting while `inherited` is true, else the default.
test.each([
  ['its own wallpaper', { inherited: false, wallpaperId: 'w', imageUrl: 'own.jpg' }, 'own.jpg'],
  ['the old setting, as long as nothing else was chosen', { inherited: true }, 'legacy.jpg'],
  ['the default, once it was chosen', { inherited: false }, 'default.jpg'],
])('a conversation shows %s', async (_, own, url) => {
  expect(await refreshConversationBackground(request('1', own, 'legacy.jpg'))).toBe(url)
  expect(getConversationBackground('c', '1')).toBe(url)
})

test('an answer that is older than the latest choice is dropped', async () => {
  // Both requests start before the write. Only the one for conversation 1 is outdated by it and
  // gives null; the other is still applied.
  const [own, other] = ['1', '2'].map((id) => refreshConversationBackground(request(id, { inherited: true })))
  markConversationBackgroundWrite('c', '1')
  setConversationBackgroundCache('c', '1', 'new.jpg')
  expect([await own, await other]).toEqual([null, 'default.jpg'])
  expect(getConversationBackground('c', '1')).toBe('new.jpg')
  const late = refreshConversationBackground(request('2', { inherited: true }))
  // A new default outdates a request under way as well, even though no conversation was marked.
  applyDefaultChatBackground('c', [], 'b.jpg')
  expect(await late).toBeNull()
})

test('a picture is decoded once; a broken one is tried again', async () => {
  // `#fff` asks for no picture, so `cat.png` is the first image, and the loads below share it.
  preloadAppearanceImages({ plain: '#fff', face: 'image: cat.png ' })
  const loads = [loadImageOnce('cat.png'), loadImageOnce('cat.png')]
  images[0]?.emit('load')
  // The third load comes after the picture is there and is answered without a new image.
  expect(await Promise.all([...loads, loadImageOnce('cat.png')])).toEqual([true, true, true])
  expect(images).toHaveLength(1)

  const broken = loadImageOnce('broken.png')
  images[1]?.emit('error')
  expect(await broken).toBe(false)
  void loadImageOnce('broken.png')
  // A failure isn't remembered: one image for `cat.png` and two for `broken.png` make three.
  expect(images).toHaveLength(3)
})

/*
 * Tests the theme library against a stubbed fetch: first the errors without a core or token, then
 * what a beauty package renews. The core and the session are module state that outlasts a test, so
 * the first test has to run before the second signs in.
 */
import { expect, test, vi } from 'vitest'
import {
  backgroundCacheKey,
  getRuntimeBackground,
  getSurfaceAppearance,
} from '@/appearance/data/appearance-runtime'
import {
  getConversationBackground,
  setConversationBackgroundCache,
} from '@/appearance/data/conversation-background'
import { setAuthSession } from '@/platform/auth-session-state'
import { setCore, type CoreInstances } from './instances'
import { loadShell } from './shell-profile'
import { useThemeLibrary } from './use-theme-library'

test('without a session nothing is asked', async () => {
  // The core is checked before the token, so each missing piece shows its own error.
  await expect(useThemeLibrary().listSlots()).rejects.toThrow('theme-service-not-initialized')
  setCore({} as CoreInstances)
  await expect(useThemeLibrary().listSlots()).rejects.toThrow('no-access-token')
})

test('a package changes every page, even when the home screen cannot be read again', async () => {
  setCore({} as CoreInstances)
  setAuthSession({ accessToken: 't', userId: 'u' })
  let isApplied = false
  vi.stubGlobal('fetch', async (url: string, { method }: RequestInit = {}) => {
    // The stub answers with old.jpg until it has seen a POST, and with new.jpg from then on.
    if (method === 'POST') isApplied = true
    if (url.includes('/v1/characters/')) return new Response('', { status: 503 })
    if (url.includes('jianmian.chat')) return new Response('', { status: 500 })
    return Response.json({ imageUrl: isApplied ? 'new.jpg' : 'old.jpg', values: { look: 'new' }, id: 'p' })
  })
  await loadShell('c').catch(() => undefined)
  setConversationBackgroundCache('c', '1', 'old.jpg')
  // The package is applied, yet the call rejects, because the failed reload of the home screen is
  // thrown at the end.
  await expect(useThemeLibrary().applyBeautyPackage('p', 'c')).rejects.toThrow('503')
  expect(getRuntimeBackground(backgroundCacheKey('c', 'wechat.conversation_list'))).toBe('new.jpg')
  // Conversation 1 held old.jpg, the default read before the change, so it moves along to new.jpg.
  expect(getConversationBackground('c', '1'), 'it followed the default').toBe('new.jpg')
  expect(getSurfaceAppearance('c', 'friendcircle.page')).toEqual({ look: 'new' })
  // The failure of this one surface did not keep the others from being renewed.
  expect(getSurfaceAppearance('c', 'jianmian.chat')).toBeNull()
})

/*
 * Fills the stores of nine mini-app services with a marker, logs the user out and expects the
 * marker to be gone from each of them. The services are created after sign-in and after
 * initCore(), and no test code resets them, so the forgetting has to come from the log-out itself.
 */
import { expect, test, vi } from 'vitest'
import type { MiniAppStore } from '@/core/app-store'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse } from '@/platform/me-record'
import { chatService } from './chat-service'
import { initCore } from './init-core'
import { logoutCurrentSession } from './session-lifecycle'
import { collectService } from './use-collect'
import { petService } from './use-corvanepet'
import { meetService } from './use-jianmian'
import { lettersService } from './use-letter'
import { storyService } from './use-story'
import { tarvoService } from './use-tarvo'
import { todoService } from './use-todo'
import { assistantService } from './use-zovadudureveviv'

// Each request fails as on a dead line, so forgetting can't depend on an answer from the server.
vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')))

test('who logs in without a line finds nothing of the one before in any app', async () => {
  vi.spyOn(console, 'debug').mockReturnValue()
  setAuthSession({ accessToken: 'token', userId: 'anna' })
  const user = { id: 'anna', activeMaskCharacterId: 'mia', activeMaskVirtualAccountId: 'va-mia' }
  applyMeFromLoginResponse({ user }, 'anna')
  initCore()

  const services = {
    chat: chatService(),
    collect: collectService(),
    pet: petService(),
    meet: meetService(),
    letters: lettersService(),
    story: storyService(),
    tarvo: tarvoService(),
    todo: todoService(),
    assistant: assistantService(),
  }
  // Searches the serialised state, so the marker is found at any depth; a store without it
  // contributes an empty array, which flatMap drops.
  const remembering = () =>
    Object.entries(services).flatMap(([name, { store }]) =>
      JSON.stringify(store.getState()).includes('secret') ? name : [],
    )
  for (const { store } of Object.values(services) as { store: MiniAppStore<object> }[]) {
    // Lists and nulls become ['secret'] while other values stay as they are: an empty list is
    // replaced, a false flag is kept.
    const everything = Object.entries(store.getState()).map(([key, value]) => [
      key,
      Array.isArray(value) || value === null ? ['secret'] : value,
    ])
    // Whose chats these are is known by the account.
    store.update({
      ...Object.fromEntries(everything),
      ...('conversationsVirtualAccountId' in store.getState() && { conversationsVirtualAccountId: 'va-mia' }),
    })
  }
  // Proves that the marker reached each store; without this, a store that was never filled would
  // pass the last check too.
  expect(remembering()).toEqual(Object.keys(services))

  await logoutCurrentSession()
  expect(remembering()).toEqual([])
})

import { effectScope } from 'vue'
import type { createChatApp } from '@/apps/chat/data/chat-app'
import type { createCollectApp } from '@/apps/collect/data/collect-app'
import type { createAssistantApp } from '@/apps/companions/assistant/data/assistant-app'
import type { createPetApp } from '@/apps/companions/pet/data/pet-app'
import type { createTodoApp } from '@/apps/companions/todo/data/todo-app'
import type { createFriendCircleApp } from '@/apps/feeds/friendcircle/data/friendcircle-app'
import type { createLetterApp } from '@/apps/letters/data/letters-app'
import type { createMeetApp } from '@/apps/meet/data/meet-app'
import type { createStoryApp } from '@/apps/story/data/story-app'
import type { createTarvoApp } from '@/apps/tarvo/data/tarvo-app'
import type { AppServiceDeps } from '@/core/app-service'
import { forgetWith, type ForgetRules } from '@/core/session/forgetting'
import type { createTuijianApp } from '@/creator/data/tuijian-app'
import { core } from './instances'

export interface AppServices {
  chat: ReturnType<typeof createChatApp>
  story: ReturnType<typeof createStoryApp>
  meet: ReturnType<typeof createMeetApp>
  todo: ReturnType<typeof createTodoApp>
  letters: ReturnType<typeof createLetterApp>
  collect: ReturnType<typeof createCollectApp>
  tarvo: ReturnType<typeof createTarvoApp>
  friendcircle: ReturnType<typeof createFriendCircleApp>
  pet: ReturnType<typeof createPetApp>
  assistant: ReturnType<typeof createAssistantApp>
  tuijian: ReturnType<typeof createTuijianApp>
}

const built: Partial<AppServices> = {}

/**
 * The one service of a mini-app. It is built when a page of the app or a command for it first asks, so that
 * the home screen waits for none of them, and then lives as long as the document. Its users don't: it says what
 * it forgets with the user, and what with the persona.
 */
export function defineService<Name extends keyof AppServices>(
  name: Name,
  create: (deps: AppServiceDeps) => AppServices[Name] & { forgets: ForgetRules },
): () => AppServices[Name] {
  return () =>
    built[name] ??
    inNobodysScope(() => {
      const service = create(core())
      const { user, persona } = service.forgets
      if (user) forgetWith('user', user)
      if (persona) forgetWith('persona', persona)
      return (built[name] = service)
    })
}

/** For news that matter only to a service that is in use. */
export function serviceInUse<Name extends keyof AppServices>(name: Name): AppServices[Name] | undefined {
  return built[name]
}

/** What the service watches must go on when the component that asked first is gone. */
function inNobodysScope<T>(run: () => T): T {
  return effectScope(true).run(run) as T
}

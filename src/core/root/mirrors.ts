import { shallowRef, type ShallowRef } from 'vue'
import { initialChatState } from '@/apps/chat/data/chat-state'
import { COLLECT_INITIAL_STATE } from '@/apps/collect/data/collect-state'
import { ASSISTANT_INITIAL_STATE } from '@/apps/companions/assistant/data/assistant-state'
import { PET_INITIAL_STATE } from '@/apps/companions/pet/data/pet-state'
import { TODO_INITIAL_STATE } from '@/apps/companions/todo/data/todo-state'
import { LETTER_INITIAL_STATE } from '@/apps/letters/data/letters-state'
import { MEET_INITIAL_STATE } from '@/apps/meet/data/meet-state'
import { STORY_INITIAL_STATE } from '@/apps/story/data/story-state'
import { initialTarvoState } from '@/apps/tarvo/data/tarvo-state'
import type { AppServiceDeps } from '@/core/app-service'
import type { MiniAppStore } from '@/core/app-store'

/** What screens see of each app's state; there from the start, with the initial state. */
export const mirrors = {
  chat: shallowRef(initialChatState()),
  story: shallowRef({ ...STORY_INITIAL_STATE }),
  meet: shallowRef({ ...MEET_INITIAL_STATE }),
  todo: shallowRef({ ...TODO_INITIAL_STATE }),
  letters: shallowRef({ ...LETTER_INITIAL_STATE }),
  collect: shallowRef({ ...COLLECT_INITIAL_STATE }),
  tarvo: shallowRef(initialTarvoState()),
  pet: shallowRef({ ...PET_INITIAL_STATE }),
  assistant: shallowRef({ ...ASSISTANT_INITIAL_STATE }),
}

/** The factory, with every update of its store shown in the mirror as a new copy, so that screens render again. */
export function mirrored<State extends object, Service extends { store: MiniAppStore<State> }>(
  mirror: ShallowRef<State>,
  create: (deps: AppServiceDeps) => Service,
): (deps: AppServiceDeps) => Service {
  return (deps) => {
    const service = create(deps)
    mirror.value = { ...service.store.getState() }
    service.store.subscribe((state) => {
      mirror.value = { ...state }
    })
    return service
  }
}

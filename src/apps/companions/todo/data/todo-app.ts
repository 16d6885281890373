import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { TodoActions } from './todo-actions'
import { TodoApi } from './todo-api'
import { handleTodoCommand } from './todo-commands'
import { TODO_INITIAL_STATE } from './todo-state'

export function createTodoApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore('ziverorozuz', TODO_INITIAL_STATE)
  const api = new TodoApi(httpBase, getAccessToken)
  commandRouter.register(store.appId, (command) => handleTodoCommand(store, command))
  return {
    store,
    actions: new TodoActions(signal, store, api),
    api,
    forgets: { persona: () => store.update(TODO_INITIAL_STATE) },
  }
}

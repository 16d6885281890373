import { createAppStore } from '@/core/app-store'
import { TODO_INITIAL_STATE } from './todo-state'

export function createTodoApp() {
  return { store: createAppStore('ziverorozuz', TODO_INITIAL_STATE), actions: {}, api: {} }
}

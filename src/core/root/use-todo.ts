import { assertTextsSavable } from '@/core/guard/save-guards'
import { guardedActions } from './guarded-actions'
import { core } from './instances'
import { mirrors } from './mirrors'

export function useTodo() {
  const { actions, api } = core().todo
  const checkTitle = ({ title }: { title?: string }) => assertTextsSavable(title ?? '')
  return {
    state: mirrors.todo,
    actions: guardedActions(actions, { createTodo: checkTitle, updateTodo: checkTitle }),
    api,
  }
}

import { createTodoApp } from '@/apps/companions/todo/data/todo-app'
import { assertTextsSavable } from '@/core/guard/save-guards'
import { defineService } from './app-services'
import { guardedActions } from './guarded-actions'
import { mirrored, mirrors } from './mirrors'

export const todoService = defineService('todo', mirrored(mirrors.todo, createTodoApp))

export function useTodo() {
  const { actions, api } = todoService()
  // An update may leave the title out, which is then checked as ''.
  const checkTitle = ({ title }: { title?: string }) => assertTextsSavable(title ?? '')
  return {
    state: mirrors.todo,
    actions: guardedActions(actions, { createTodo: checkTitle, updateTodo: checkTitle }),
    api,
  }
}

import { onScopeDispose, ref, shallowRef } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useTodo } from '@/core/root/use-todo'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { TodoItem } from './data/todo-records'

const UNDO_MS = 5000

/** Completing a todo takes it from the list at once; the latest one can be taken back for a while. */
export function useTodoCompletion() {
  const { actions } = useTodo()
  const completing = ref<ReadonlySet<string>>(new Set())
  const undoable = shallowRef<{ id: string; isDone: Promise<boolean> } | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function forget(): void {
    clearTimeout(timer)
    undoable.value = null
  }

  async function finish(id: string): Promise<boolean> {
    try {
      await actions.completeTodo(id)
      await actions.loadHome()
      return true
    } catch (error) {
      showCwGlobalToast(errorSentence(error))
      return false
    } finally {
      completing.value = new Set([...completing.value].filter((each) => each !== id))
    }
  }

  function complete({ id }: TodoItem): void {
    if (completing.value.has(id)) return
    completing.value = new Set([...completing.value, id])
    undoable.value = { id, isDone: finish(id) }
    // Without this, the timer of an earlier completion would end the new offer too soon: with one
    // at 0 ms and the next at 3000 ms, it would go at 5000 instead of 8000.
    clearTimeout(timer)
    timer = setTimeout(forget, UNDO_MS)
  }

  async function undo(): Promise<void> {
    const latest = undoable.value
    // Taken out before the wait, so a second call in the meantime finds null and does nothing.
    forget()
    if (latest && (await latest.isDone)) {
      await actions.reopenTodo(latest.id).catch((error) => showCwGlobalToast(errorSentence(error)))
    }
  }

  return {
    undoable,
    isCompleting: (id: string) => completing.value.has(id),
    complete,
    undo,
    /** A todo that is deleted can't be taken back. */
    forgetIfUndoable: (id: string) => undoable.value?.id === id && forget(),
  }
}

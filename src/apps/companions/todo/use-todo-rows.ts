import { computed, ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useTodo } from '@/core/root/use-todo'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { TodoItem } from './data/todo-records'

const without = (ids: ReadonlySet<string>, id: string) => new Set([...ids].filter((each) => each !== id))

/** What both lists of todos share: the menu of a row, its bubble, and deleting it. */
export function useTodoRows(reload: () => Promise<void>) {
  const { actions } = useTodo()
  const { confirmDanger } = useDialog()
  const collapsed = ref<ReadonlySet<string>>(new Set())
  const deleted = ref<ReadonlySet<string>>(new Set())
  const menuItem = ref<TodoItem | null>(null)
  const isMenuOpen = ref(false)

  function openMenu(item: TodoItem): void {
    menuItem.value = item
    isMenuOpen.value = true
  }

  function toggleBubble(): void {
    const id = menuItem.value?.id
    if (!id) return
    const isHidden = collapsed.value.has(id)
    collapsed.value = isHidden ? without(collapsed.value, id) : new Set([...collapsed.value, id])
  }

  /** The row goes at once, and comes back when the server refuses. */
  async function remove(onLeave?: (id: string) => void): Promise<void> {
    // Read once before the dialog opens, so the delete still concerns this item if the menu moves
    // to another while the user decides.
    const item = menuItem.value
    if (!item) return
    const isSure = await confirmDanger({
      title: '删除这条待办？',
      message: `确定删除「${item.title}」吗？这会取消本次陪伴邀请。`,
      cancelText: '取消',
      confirmText: '删除',
    })
    if (!isSure) return
    deleted.value = new Set([...deleted.value, item.id])
    collapsed.value = without(collapsed.value, item.id)
    // Runs after the user has confirmed but before the request, so it is also called for a delete
    // that the server then refuses.
    onLeave?.(item.id)
    try {
      await actions.deleteTodo(item.id)
    } catch (error) {
      deleted.value = without(deleted.value, item.id)
      showCwGlobalToast(errorSentence(error))
      return
    }
    // The delete has succeeded by now, so a failed reload is swallowed: the id in `deleted` keeps
    // the row hidden either way.
    await reload().catch(() => undefined)
  }

  return {
    isMenuOpen,
    menuItem,
    isBubbleShown: (id: string) => !collapsed.value.has(id),
    isMenuBubbleShown: computed(() => !collapsed.value.has(menuItem.value?.id ?? '')),
    isDeleted: (id: string) => deleted.value.has(id),
    openMenu,
    toggleBubble,
    remove,
  }
}

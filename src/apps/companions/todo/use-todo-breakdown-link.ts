import { errorSentence } from '@/core/error-sentence'
import { useTodo } from '@/core/root/use-todo'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { TodoItem } from './data/todo-records'

/** Opens a todo's plan; without one its companion is asked first. */
export function useTodoBreakdownLink() {
  const { state, actions } = useTodo()
  const { navigate, currentRoute } = useShellNavigation()
  const { confirm } = useDialog()

  const openPlan = ({ id }: TodoItem) => navigate('ziverorozuz', 'Breakdown', { todoItemId: id })

  async function openOrAsk(item: TodoItem): Promise<void> {
    if (item.breakdownSummary) return openPlan(item)
    if (item.status === 'completed') return
    const page = currentRoute.value
    const isLeft = () => currentRoute.value !== page
    try {
      await actions.loadBreakdown(item.id)
      if (isLeft()) return
      // Read only after the load, which stores null when the server has no plan.
      if (!state.value.breakdowns[item.id]) {
        const isWanted = await confirm({
          title: `由${item.companion.name}拆解计划`,
          message: 'TA会输出一份行动清单，帮助你完成待办',
          cancelText: '取消',
          confirmText: '开始',
        })
        if (!isWanted) return
        // Waits for the signal's answer, not for the steps, which can come later by command.
        await actions.requestBreakdown(item.id)
      }
      if (!isLeft()) openPlan(item)
    } catch (error) {
      // Failed loads and failed requests both end here.
      if (!isLeft()) showCwGlobalToast(errorSentence(error))
    }
  }

  return { openPlan, openOrAsk }
}

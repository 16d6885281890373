/*
 * Loads the orders once at the start and again when the page comes to the front, when the badge
 * changes while it is there, and when the acting character changes, in front or not. The caller
 * gets only the error and a way to load again.
 */
import { ref, watch } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useEngagement } from '@/core/root/engagement'
import { useTarvo } from '@/core/root/use-tarvo'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'

/** Keeps the orders fresh while the page of this name is in front; returns what went wrong with the last load. */
export function useOrderReloads(pageName: string) {
  const { actions } = useTarvo()
  const { getBadgeValue } = useEngagement()
  const { currentRoute } = useShellNavigation()
  const error = ref<string | null>(null)

  async function load(): Promise<void> {
    error.value = null
    try {
      await actions.loadOrders()
      // Loads can overlap: an earlier one may have failed since this one cleared the error.
      error.value = null
    } catch (failure) {
      error.value = friendlyErrorText(failure)
    }
  }
  const isInFront = () => currentRoute.value.pageName === pageName

  void load()
  watch(isInFront, (inFront) => inFront && void load())
  watch(
    () => getBadgeValue('shell.app.tarvo'),
    () => isInFront() && void load(),
  )
  watch(getActingCharacterId, () => void load())
  return { error, load }
}

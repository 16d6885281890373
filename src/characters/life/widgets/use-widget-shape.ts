import { computed } from 'vue'
import { useShell } from '@/core/root/shell-profile'

/** The shape that a widget has on this home screen, for the preview of its picture. */
export function useWidgetShape(widgetId: 'anniversary' | 'character_card') {
  const { widgetLayout } = useShell()
  return computed(() => {
    const size = widgetLayout.value.find((placement) => placement.widgetId === widgetId)?.size
    return size === '2x2' || size === '1x1' ? 'square' : 'wide'
  })
}

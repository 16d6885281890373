import type { WidgetPhotoSettings } from '@/characters/life/widgets/use-widget-photo'
import type { WidgetMenuItem } from './WidgetMenuSheet.vue'

/** What a widget's menu says about its picture. */
export const photoMenuItems = (
  { saving: { value: disabled }, backgroundImageUrl }: WidgetPhotoSettings,
  change: () => unknown,
  clear: () => unknown,
): WidgetMenuItem[] => [
  { text: '更换背景', icon: 'ph-image', run: change, disabled },
  ...(backgroundImageUrl.value
    ? [{ text: '清除背景', icon: 'ph-trash', run: clear, danger: true, disabled }]
    : []),
]

/*
 * Lays the looks a user chooses over the stored entries and hands them to the autosave queue.
 * Opening an entry selects it in the queue, each change goes both to the overlay and to the queue,
 * and closing waits for the queue's last try. If that fails, the overlay for the entry is dropped,
 * so the stored look shows again.
 */
import { computed, ref, shallowRef } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useCollect } from '@/core/root/use-collect'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CollectItem, CollectItemAppearance } from '../data/collect-records'
import { omitMapKey } from '../data/collect-translations'
import type { DecorationTab } from '../decoration/decoration-choices'
import { DECORATION_FAILED_TEXT, useAppearanceAutosaveQueue } from './use-appearance-autosave-queue'

/** The look of one entry after the other. What is chosen shows at once and is saved behind it. */
export function useEntryDecoration(folderId: string, stored: () => readonly CollectItem[]) {
  const { actions } = useCollect()
  const chosen = shallowRef<Record<string, CollectItemAppearance>>({})
  const itemId = ref('')
  const initialTab = ref<DecorationTab>('paper')
  const queue = useAppearanceAutosaveQueue((id, appearance) =>
    actions.updateItemAppearance(id, appearance, folderId).catch((error: unknown) => {
      // The queue takes its error text from the error it catches, so the friendly wording is put
      // into a new one here.
      throw new Error(friendlyErrorText(error, { fallback: DECORATION_FAILED_TEXT }))
    }),
  )

  const storedItems = computed(stored)
  const items = computed(() => {
    if (!Object.keys(chosen.value).length) return storedItems.value
    return storedItems.value.map((item) => {
      const appearance = chosen.value[item.id]
      return appearance ? { ...item, appearance } : item
    })
  })

  return {
    /** As they look, saved or not. */
    items,
    item: computed(() => items.value.find(({ id }) => id === itemId.value) ?? null),
    initialTab,
    saving: queue.saving,
    errorText: queue.errorText,
    retry: queue.retry,
    open(id: string, tab: DecorationTab): void {
      if (!items.value.some((item) => item.id === id)) return
      initialTab.value = tab
      // Selected before itemId changes, so a change made once the entry is open is queued under
      // the right id.
      queue.select(id)
      itemId.value = id
    },
    async close(): Promise<void> {
      const id = itemId.value
      // Cleared before the wait, so the entry closes at once; the id is kept aside for undoing the
      // look if the save fails.
      itemId.value = ''
      if (await queue.finish()) return
      chosen.value = omitMapKey(chosen.value, id)
      showCwGlobalToast(DECORATION_FAILED_TEXT)
    },
    change(appearance: CollectItemAppearance): void {
      // A new object each time, because a shallowRef reacts only when its value is replaced.
      chosen.value = { ...chosen.value, [itemId.value]: appearance }
      queue.update(appearance)
    },
  }
}

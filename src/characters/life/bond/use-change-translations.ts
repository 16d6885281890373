/*
 * Keeps track of which changes show their translation and fetches those that are missing. New
 * items are translated in order if the user's record asks for it, while `toggle` does so for a
 * single one. Translations are written back into the shared `items`; the sets here hold only ids.
 * When `generation` moves on, the sets are emptied and running work drops its result.
 */
import { reactive, watch } from 'vue'
import { meUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { BondChange } from '../data/bond-change'
import type { useBondChanges } from './use-bond-changes'

/** Which thoughts are shown in Chinese, and which the user wants as they were. */
export function useChangeTranslations(
  characterId: () => string,
  { api, items, generation }: ReturnType<typeof useBondChanges>,
) {
  const shown = reactive(new Set<string>())
  const hidden = reactive(new Set<string>())
  const translating = reactive(new Set<string>())
  /** Looked at already. */
  const seen = new Set<string>()

  const find = (id: string) => items.value.find((change) => change.id === id)

  async function translate({ id, canRequestZhTranslation }: BondChange): Promise<void> {
    // An id that is already being translated isn't asked for a second time.
    if (!canRequestZhTranslation || translating.has(id)) return
    const own = generation.value
    translating.add(id)
    try {
      const { zhTranslation } = await api.translateNpcBondChangeVoice(characterId().trim(), id)
      if (own !== generation.value) return
      // The new array wakes the watcher of `items` below, but the ids are in `seen` by then, so no
      // further round starts.
      items.value = items.value.map((change) =>
        change.id === id ? { ...change, zhTranslation: zhTranslation ?? change.zhTranslation } : change,
      )
    } catch {
      if (own === generation.value) showCwGlobalToast('翻译失败，请重试')
    } finally {
      // After a reload the same id may be under way again, and an older request must not remove
      // that newer mark.
      if (own === generation.value) translating.delete(id)
    }
  }

  async function toggle(change: BondChange): Promise<void> {
    const { id } = change
    // `delete` returns true only if the translation was showing; the id then goes to `hidden`,
    // which keeps `translateAll` from bringing it back.
    if (shown.delete(id)) return void hidden.add(id)
    hidden.delete(id)
    const own = generation.value
    if (!change.zhTranslation) await translate(change)
    // Looked up again because `translate` replaces the object in `items`; the `change` handed in
    // still lacks the translation.
    if (own === generation.value && find(id)?.zhTranslation) shown.add(id)
  }

  /** One after the other, so that a long list doesn't ask for everything at once. */
  async function translateAll(changes: readonly BondChange[]): Promise<void> {
    const own = generation.value
    const found: string[] = []
    for (const { id } of changes) {
      const change = find(id)
      if (!change?.canRequestZhTranslation || hidden.has(id)) continue
      // A failure is caught inside `translate`, so the loop goes on with the next change.
      if (!change.zhTranslation) await translate(change)
      if (own !== generation.value) return
      // The user may have hidden the thought while its request was running.
      if (find(id)?.zhTranslation && !hidden.has(id)) found.push(id)
    }
    // Shown together at the end, not one by one as the answers come in.
    for (const id of found) shown.add(id)
  }

  watch(
    generation,
    () => {
      // With the sync flush this runs inside the raising of `generation`, before `load` goes on,
      // so no mark of the old list meets the new one.
      for (const ids of [shown, hidden, translating, seen]) ids.clear()
    },
    { flush: 'sync' },
  )
  watch(items, (changes) => {
    const fresh = changes.filter(({ id }) => !seen.has(id))
    for (const { id } of fresh) seen.add(id)
    if (fresh.length && meUser.value?.autoTranslate === true) void translateAll(fresh)
  })

  return { shown, translating, toggle }
}

/*
 * Keeps the translations fetched in this notebook and whether each item shows its own or the
 * translated words. Cached translations are laid over the given items, and from these come the
 * items to paginate and the ids a translation can be requested for. Toggling flips the view if a
 * translation exists and otherwise requests one, which is shown as soon as it arrives. The maps
 * are replaced rather than changed in place, which the shallow one needs for Vue to notice.
 */
import { computed, ref, shallowRef } from 'vue'
import { useCollect } from '@/core/root/use-collect'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CollectItem } from '../data/collect-records'
import { isCollectCommentItem } from '../data/item-order'
import { isTarvoSourceApp } from '../data/receipt/receipt-text'
import {
  TRANSLATION_FAILED_TEXT,
  applyCachedTranslations,
  canOfferCommentTranslation,
  makeTranslationCacheEntry,
  omitMapKey,
  translationOutcome,
  type CollectTranslationCacheEntry,
} from '../data/collect-translations'

/** Comments in another language, and their Chinese text for as long as the notebook is open. */
export function useAlbumTranslations(given: { folderId: string; items: readonly CollectItem[] }) {
  const { actions, api } = useCollect()
  const { characterId } = useEffectiveMask()
  const known = shallowRef<Record<string, CollectTranslationCacheEntry>>({})
  const showingZh = ref<Record<string, boolean>>({})
  const pendingZh = ref<Record<string, boolean>>({})

  const items = computed(() => applyCachedTranslations([...given.items], known.value))
  /** With the words that are read: a translation needs pages of its own. Comments keep room for both. */
  const shownItems = computed(() =>
    items.value.map((item) => {
      const isTranslated = showingZh.value[item.id] && item.zhTranslation
      // Comments and receipts keep their own body text here: swapping it would lose the receipt's
      // lines, which pagination parses.
      if (!isTranslated || isCollectCommentItem(item) || isTarvoSourceApp(item.sourceAppId)) return item
      return { ...item, bodyText: item.zhTranslation ?? '' }
    }),
  )
  const canOffer = (item: CollectItem) => canOfferCommentTranslation(item, characterId.value ?? '')
  const canRequestZh = computed(() =>
    Object.fromEntries(items.value.filter(canOffer).map(({ id }) => [id, true])),
  )

  async function request({ id, bodyText }: CollectItem): Promise<void> {
    // Remembered because the notebook may change during the request; an answer for the earlier one
    // is then dropped.
    const { folderId } = given
    pendingZh.value = { ...pendingZh.value, [id]: true }
    try {
      const { zh, toast } = translationOutcome(await api.requestChineseCompanion(id))
      if (toast) showCwGlobalToast(toast)
      // The cache entry is made from the body that was sent together with its translation. If
      // nothing usable comes of it, the item stays as it is.
      const translated = makeTranslationCacheEntry(bodyText, zh)
      if (!translated || folderId !== given.folderId) return
      known.value = { ...known.value, [id]: translated }
      showingZh.value = { ...showingZh.value, [id]: true }
      // What was translated is shown already.
      actions.refreshItemIntoLoadedPrefix(id, folderId).catch(() => undefined)
    } catch {
      showCwGlobalToast(TRANSLATION_FAILED_TEXT)
    } finally {
      // Runs after success, failure and the early return alike, so the item can be requested
      // again.
      pendingZh.value = omitMapKey(pendingZh.value, id)
    }
  }

  return {
    items,
    shownItems,
    showingZh,
    pendingZh,
    canRequestZh,
    toggle(itemId: string): void {
      const item = items.value.find(({ id }) => id === itemId)
      if (item?.zhTranslation) {
        // An id that is not in the map yet counts as not shown, so the first toggle shows the
        // translation.
        showingZh.value = { ...showingZh.value, [itemId]: !showingZh.value[itemId] }
      } else if (item && canOffer(item) && !pendingZh.value[itemId]) void request(item)
    },
    show(itemId: string, isShown: boolean): void {
      showingZh.value = { ...showingZh.value, [itemId]: isShown }
    },
    forget(itemId: string): void {
      known.value = omitMapKey(known.value, itemId)
      showingZh.value = omitMapKey(showingZh.value, itemId)
    },
    forgetAll(): void {
      // Pending marks stay, since each running request removes its own when it ends.
      known.value = {}
      showingZh.value = {}
    },
  }
}

/*
 * Holds the view state of one street and reads its shops and dishes from the shared store's entry.
 * Choosing a category or a shop first shows what the store already has, then starts `load`, which
 * settles category and selection once its answer is in. The shared `turn` counter lets only the
 * newest load change that state, so loads may overlap. Blocked shops are filtered out on reading
 * and stay in the stored lists.
 */
import { computed, ref, watch } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useTarvo } from '@/core/root/use-tarvo'
import { streetCategoryKey } from '../data/tarvo-keys'

/** A street with its shops on one side and the dishes of the chosen one on the other. */
export function useStreet(streetId: string) {
  const { state, actions } = useTarvo()
  const error = ref('')
  const chip = ref<string | null>(null)
  const category = ref<string | null>(null)
  const selectedId = ref<string | null>(null)
  /** Keeps the dishes of the shop before until the new ones have come. */
  const dishShopId = ref<string | null>(null)
  let turn = 0

  const entry = computed(() => state.value.streetById[streetId])
  const shopsIn = (categoryId: string | null) => entry.value?.shopsByCategory[streetCategoryKey(categoryId)]
  const visibleIn = (categoryId: string | null) =>
    (shopsIn(categoryId) ?? []).filter(({ id }) => !state.value.blockedShopIds.includes(id))
  const shops = computed(() => visibleIn(category.value))
  const isLoaded = computed(() => shopsIn(category.value) !== undefined)
  const dishShop = computed(() =>
    Object.values(entry.value?.shopsByCategory ?? {})
      .flat()
      .find(({ id }) => id === dishShopId.value),
  )
  const dishes = computed(() => entry.value?.dishesByShopId[dishShopId.value ?? ''])

  // `selectedId` moves at once, `dishShopId` only when the store has that shop's dishes. In
  // between, the two differ and the former dishes stay in view.
  function select(shopId: string | undefined): void {
    selectedId.value = shopId ?? null
    if (!shopId) dishShopId.value = null
    else if (entry.value?.dishesByShopId[shopId]) dishShopId.value = shopId
  }

  async function load(categoryId: string | null, shopId: string | null): Promise<void> {
    const mine = ++turn
    error.value = ''
    try {
      const given = { categoryId: categoryId ?? undefined, shopId: shopId ?? undefined }
      const found = await actions.loadStreet(streetId, given)
      if (mine !== turn || !found) return
      category.value = chip.value = categoryId
      const visible = visibleIn(categoryId)
      // Falls back to the first visible shop if the answered one is blocked or absent. With no
      // visible shop both ids become null.
      select((visible.find(({ id }) => id === found.shopId) ?? visible[0])?.id)
    } catch (failure) {
      if (mine === turn) error.value = friendlyErrorText(failure)
    }
  }

  if (shopsIn(null)) select(visibleIn(null)[0]?.id)
  void load(null, selectedId.value)

  watch(
    () => state.value.blockedShopIds,
    (blocked) => {
      if (!selectedId.value || shops.value.some(({ id }) => id === selectedId.value)) return
      // Searches the unfiltered list, because a shop just blocked has already left `shops` and its
      // position would be lost. With a, b, c, d and both c and d blocked while c is selected,
      // nothing open follows, so `findLast` picks b, the nearest one before.
      const all = shopsIn(category.value) ?? []
      const at = all.findIndex(({ id }) => id === selectedId.value)
      const isOpen = ({ id }: { id: string }) => !blocked.includes(id)
      const neighbour =
        at < 0 ? undefined : (all.slice(at + 1).find(isOpen) ?? all.slice(0, at).findLast(isOpen))
      select(neighbour?.id)
      if (neighbour) void load(category.value, neighbour.id)
    },
  )

  return {
    entry,
    error,
    chip,
    selectedId,
    shops,
    isLoaded,
    dishShop,
    dishes,
    // Asks for the category of the chip, so one whose load failed is tried again although
    // `category` still names the former.
    reload: () => load(chip.value, selectedId.value),
    chooseCategory(categoryId: string | null): void {
      chip.value = categoryId
      // A category the store doesn't hold moves the chip alone; the former shops stay until `load`
      // succeeds.
      if (shopsIn(categoryId)) {
        category.value = categoryId
        select(visibleIn(categoryId)[0]?.id)
      }
      void load(categoryId, null)
    },
    chooseShop(shopId: string): void {
      // One whose dishes never came is asked for again.
      if (shopId === selectedId.value && shopId === dishShopId.value) return
      select(shopId)
      void load(category.value, shopId)
    },
  }
}

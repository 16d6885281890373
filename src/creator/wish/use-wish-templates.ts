import { ref, shallowRef } from 'vue'
import { fetchWishTemplates, toWishTemplateItem, type WishTemplateItem } from './wish-draft'

const RETRY_MS = 1200

/** What there is to wish for, and what a wish costs. */
export function useWishTemplates() {
  const items = shallowRef<WishTemplateItem[]>([])
  const generationBatteryCost = ref<number | null>(null)
  const multiImageBatteryExtra = ref(0)
  let running: Promise<boolean> | null = null

  /** False when it failed; what is there stays. */
  async function request(): Promise<boolean> {
    try {
      const catalogue = await fetchWishTemplates()
      items.value = catalogue.items.map(toWishTemplateItem)
      generationBatteryCost.value = catalogue.generationBatteryCost
      multiImageBatteryExtra.value = catalogue.multiImageBatteryExtra
      return true
    } catch {
      return false
    } finally {
      running = null
    }
  }
  const load = (): Promise<boolean> => (running ??= request())

  return {
    items,
    generationBatteryCost,
    multiImageBatteryExtra,
    load,
    async loadPatiently(): Promise<boolean> {
      if (await load()) return true
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS))
      return load()
    },
  }
}

/** With two pictures or more a wish costs more; without a price there is nothing to show. */
export function wishBatteryCost(base: number | null, extra: number, imageCount: number): number {
  return base ? base + (imageCount >= 2 ? extra : 0) : 0
}

export function wishCostRuleNotice(before: number, now: number): string {
  if (before < 2 && now >= 2) return '切换至多图许愿，小电池规则调整'
  return before >= 2 && now < 2 ? '已切回普通许愿，小电池规则调整' : ''
}

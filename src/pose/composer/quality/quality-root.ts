/*
 * Holds the one element under which the quality code looks things up and writes the tier, shared
 * by the module's functions. While none is set, lookups fall back to the whole page, and both
 * queries come back empty where there is no document. Marking a tier needs the element, so it has
 * to be set before the tier is taken.
 */
import { QUALITY_TIER_NAMES, type QualityTier } from './quality-profiles'

let qualityRoot: HTMLElement | null = null

/** The element that holds the composer's page; none while no composer is mounted. */
export function setQualityRoot(element: HTMLElement | null): void {
  qualityRoot = element
}

export function getQualityRoot(): HTMLElement {
  return qualityRoot ?? document.documentElement
}

export function queryInQualityRoot<T extends Element = HTMLElement>(selector: string): T | null {
  return typeof document === 'undefined' ? null : getQualityRoot().querySelector<T>(selector)
}

export function queryAllInQualityRoot<T extends Element = HTMLElement>(selector: string): T[] {
  return typeof document === 'undefined' ? [] : [...getQualityRoot().querySelectorAll<T>(selector)]
}

const tierClasses = QUALITY_TIER_NAMES.map((tier) => `quality-${tier}`)

/** Lets the page's styles see the tier. */
export function markQualityTier(tier: QualityTier): void {
  if (!qualityRoot) return
  const page = document.documentElement
  if (qualityRoot !== page) {
    // A class left on the page would keep matching styles for an older tier around the root, so
    // the page is cleared first.
    page.classList.remove(...tierClasses)
    delete page.dataset.quality
  }
  qualityRoot.dataset.quality = tier
  qualityRoot.classList.remove(...tierClasses)
  qualityRoot.classList.add(`quality-${tier}`)
}

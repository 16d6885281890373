/*
 * Turns a dish's variants into groups of options, and a choice among them back into the variants
 * that fit. Where no variant has specs, the titles become the options of one group, and
 * skusForChoice looks the choice up under that same group name. Both need the same list of
 * variants to agree on which case applies.
 */
import type { TarvoDish, TarvoSku } from '../data/tarvo-records'

export interface SpecGroup {
  name: string
  /** The price stands only where all that carry the option cost the same. */
  options: { label: string; priceCents: number | null }[]
}

const ONLY_GROUP = '规格'

const hasSpecs = (skus: readonly TarvoSku[]) => skus.some(({ specs }) => specs?.length)
/**
 * Sorts a copy, since sort would reorder the order's records in place.
 */
const specsOf = ({ specs }: TarvoSku) => [...(specs ?? [])].sort((a, b) => a.sortOrder - b.sortOrder)
const labelIn = (sku: TarvoSku, groupName: string) =>
  sku.specs?.find((spec) => spec.groupName === groupName)?.label

export function specGroupsOf(skus: readonly TarvoSku[]): SpecGroup[] {
  if (!hasSpecs(skus)) {
    const options = skus.map(({ title, priceCents }) => ({ label: title, priceCents }))
    return [{ name: ONLY_GROUP, options }]
  }
  // A Set keeps the order of first appearance, so the groups follow the first variant's sort order
  // and later ones add only new names.
  const names = new Set(skus.flatMap((sku) => specsOf(sku).map(({ groupName }) => groupName)))
  return [...names].map((name) => {
    const labels = new Set(skus.flatMap((sku) => labelIn(sku, name) ?? []))
    const options = [...labels].map((label) => {
      // Prices of 1200 and 1200 leave one entry, which is shown; 1200 and 1500 leave two, and the
      // price is null.
      const prices = new Set(skus.filter((sku) => labelIn(sku, name) === label).map((sku) => sku.priceCents))
      return { label, priceCents: prices.size === 1 ? [...prices][0]! : null }
    })
    return { name, options }
  })
}

/** Those that fit the whole choice; only a single one can be bought. */
export function skusForChoice(
  skus: readonly TarvoSku[],
  groups: readonly SpecGroup[],
  chosen: Readonly<Record<string, string>>,
): TarvoSku[] {
  if (!hasSpecs(skus)) return skus.filter(({ title }) => title === chosen[ONLY_GROUP])
  // The count keeps out a variant with fewer specs than there are groups: its missing label would
  // equal a choice not yet made.
  return skus.filter(
    (sku) =>
      sku.specs?.length === groups.length && groups.every(({ name }) => labelIn(sku, name) === chosen[name]),
  )
}

/** The one that the dish's price speaks of. */
export function representativeSku({
  skus,
  priceCents,
}: Pick<TarvoDish, 'skus' | 'priceCents'>): TarvoSku | undefined {
  return skus?.find((sku) => sku.priceCents === priceCents) ?? skus?.[0]
}

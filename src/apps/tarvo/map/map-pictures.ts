/**
 * Turns picture names into URLs while the module loads: a missing pin or east-facing rider stops
 * the import with an error, while the other riders fall back to the east picture.
 */
const pictures = import.meta.glob<string>('./pictures/*.{svg,png,webp}', { eager: true, import: 'default' })

const find = (name: string) =>
  ['svg', 'png', 'webp'].map((ending) => pictures[`./pictures/${name}.${ending}`]).find(Boolean)

function need(name: string): string {
  const found = find(name)
  if (!found) throw new Error(`tarvo map asset missing: ${name}`)
  return found
}

export const SHOP_PIN = need('shop-pin')
export const HOME_PIN = need('home-pin')

const RIDER_EAST = need('rider-e')
/**
 * Index 3 is se marked as mirrored, standing for south-west.
 */
const rider = (name: string, isMirrored = false) => ({ url: find(`rider-${name}`) ?? RIDER_EAST, isMirrored })

/** From east over south, an eighth of a turn each. */
export const RIDERS = [
  rider('e'),
  rider('se'),
  rider('s'),
  rider('se', true),
  rider('e', true),
  rider('ne', true),
  rider('n'),
  rider('ne'),
]

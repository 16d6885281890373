/** Everything a hand can hold. `none`, and any id that isn't here, leaves the hand empty. */
export const PROP_IDS = [
  'book',
  'phone',
  'letter',
  'chocolate',
  'rose',
  'ring',
  'umbrella',
  'parasol',
  'bouquet',
  'handleGrip',
  'weddingBouquet',
  'milkTea',
  'iceCream',
  'balloon',
  'teddy',
] as const

export type PropId = (typeof PROP_IDS)[number]

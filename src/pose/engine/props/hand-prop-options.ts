/*
 * Lists the props offered for a hand, with label and icon, and derives from that one list the
 * selectable ids and most of the labels. Props outside the list get labels of their own.
 */
import type { PropId } from './prop-ids'

export interface HandPropOption {
  readonly id: PropId | 'none'
  readonly label: string
  readonly icon: string
}

/** What people may put into a hand themselves. */
export const HAND_PROP_OPTIONS = Object.freeze([
  { id: 'none', label: '无', icon: '○' },
  { id: 'parasol', label: '伞', icon: '☂' },
  { id: 'book', label: '书', icon: '▬' },
  { id: 'phone', label: '手机', icon: '▣' },
  { id: 'bouquet', label: '花', icon: '✿' },
  { id: 'milkTea', label: '奶茶', icon: '◇' },
  { id: 'iceCream', label: '冰淇淋', icon: '▲' },
  { id: 'balloon', label: '气球', icon: '●' },
  { id: 'teddy', label: '小熊玩偶', icon: '◕' },
] as const satisfies readonly HandPropOption[])

/**
 * The list is declared as const, so this is a union of literal ids that grows with each new entry.
 */
type UserHandPropId = Exclude<(typeof HAND_PROP_OPTIONS)[number]['id'], 'none'>

/**
 * Returning an empty array drops the 'none' entry and narrows the id type in the same step.
 */
export const USER_HAND_PROP_IDS: readonly UserHandPropId[] = Object.freeze(
  HAND_PROP_OPTIONS.flatMap(({ id }) => (id === 'none' ? [] : [id])),
)

/** Who finds no label here shows the id. */
export const HAND_PROP_LABELS: Readonly<Partial<Record<PropId | 'none', string>>> = Object.freeze({
  ...Object.fromEntries(HAND_PROP_OPTIONS.map(({ id, label }) => [id, label])),
  umbrella: '伞',
  ring: '戒指',
  rose: '花',
  letter: '书信',
  chocolate: '巧克力',
})

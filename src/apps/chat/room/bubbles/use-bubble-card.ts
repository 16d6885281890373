import { shallowRef, watchEffect } from 'vue'
import type BubbleCard from './BubbleCard.vue'
import type { BubbleForm } from './bubble-form'

export type CardForm = Extract<BubbleForm, 'order_progress' | 'order' | 'letter' | 'wallet'>

const CARDS: readonly BubbleForm[] = ['order_progress', 'order', 'letter', 'wallet']

export function isCardForm(form: BubbleForm): form is CardForm {
  return CARDS.includes(form)
}

/** All bubbles share it: from the second card on nothing has to be waited for. */
const card = shallowRef<typeof BubbleCard | null>(null)
let loading: Promise<void> | null = null

export function loadBubbleCard(): Promise<void> {
  loading ??= import('./BubbleCard.vue').then(
    (module) => void (card.value = module.default),
    (error: unknown) => {
      console.warn('[cw-wechat] cards not loaded', error)
      // The next card asks again.
      loading = null
    },
  )
  return loading
}

/** The drawings of letters, money and orders, which most chats don't need: loaded when the first is seen. */
export function useBubbleCard(isNeeded: () => boolean) {
  watchEffect(() => {
    if (isNeeded() && !card.value) void loadBubbleCard()
  })
  return card
}

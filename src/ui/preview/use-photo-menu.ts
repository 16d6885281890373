import { computed, ref } from 'vue'

const ACTIONS = ['collect', 'watermark', 'lens', 'save', 'close'] as const
export type PhotoMenuAction = (typeof ACTIONS)[number]

const TAP_PX = 8
const NO_CLICK_AFTER_TOUCH_MS = 700

const menuAt = ({ target }: Event): Element | null =>
  target instanceof Element ? target.closest('.wechat-image-menu') : null

/**
 * The menu that a long press opens. The finger that opened it chooses nothing when it is lifted, and a touch
 * acts at once instead of by its click.
 */
export function usePhotoMenu(run: (action: PhotoMenuAction) => void) {
  const form = ref<'closed' | 'actions' | 'saved'>('closed')
  /** Goes up with every closing, so that late results don't land in a menu that was opened since. */
  let session = 0
  let openingFinger: 'none' | 'down' | 'lifted' = 'none'
  let start: { x: number; y: number } | null = null
  let lastActionAt = 0

  function noteNewTouch(): void {
    if (openingFinger === 'lifted') openingFinger = 'none'
  }

  return {
    form,
    isOpen: computed(() => form.value !== 'closed'),
    session: (): number => session,

    open(): void {
      form.value = 'actions'
      openingFinger = 'down'
    },
    close(): void {
      session++
      form.value = 'closed'
    },
    noteNewTouch,
    noteOpeningFingerUp: (): void => void (openingFinger = 'lifted'),

    onTouchstart(event: TouchEvent): void {
      noteNewTouch()
      const touch = event.changedTouches[0]
      start = touch && menuAt(event) ? { x: touch.clientX, y: touch.clientY } : null
    },

    onTouchend(event: TouchEvent): void {
      const touch = event.changedTouches[0]
      const button = menuAt(event) && (event.target as Element).closest('[data-preview-action]')
      const action = ACTIONS.find((each) => each === button?.getAttribute('data-preview-action'))
      if (!action || !start || !touch) return
      if (Math.hypot(touch.clientX - start.x, touch.clientY - start.y) > TAP_PX) return
      lastActionAt = Date.now()
      event.preventDefault()
      run(action)
    },

    onClickCapture(event: MouseEvent): void {
      const isEcho = menuAt(event) !== null && Date.now() - lastActionAt < NO_CLICK_AFTER_TOUCH_MS
      if (!isEcho && openingFinger !== 'lifted') return
      openingFinger = 'none'
      event.preventDefault()
      event.stopPropagation()
    },
  }
}

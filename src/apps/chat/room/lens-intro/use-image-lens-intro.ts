import { computed, nextTick, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { lensIntroSpotlightRect, type SpotlightRect } from '@/ui/components/lens-intro-spotlight-rect'
import { createFreshMessages } from './fresh-messages'
import { isLensIntroSeen, markLensIntroSeen } from './lens-intro-seen'

type Measure = () => SpotlightRect | null

/** How often a photo that isn't on the screen yet is looked for. */
const IN_CHAT = { pauseMs: 16, times: 8 }
const IN_VIEWER = { pauseMs: 120, times: 42 }

export interface ImageLensIntroOptions {
  conversationId: () => string
  messages: () => readonly { id: string }[]
  isEntering: () => boolean
  isReadOnly: () => boolean
  /** The message whose photo is shown over the whole screen; '' while none is. */
  viewedId: () => string
  measurePhoto: (messageId: string) => SpotlightRect | null
  measureViewedPhoto: Measure
}

export type ImageLensIntro = ReturnType<typeof useImageLensIntro>

/** With the first photo that a character sends, shows the user once how to open it and how to change its lens. */
export function useImageLensIntro(options: ImageLensIntroOptions) {
  const { conversationId, messages, isEntering, viewedId } = options
  const step = ref<'idle' | 'photo' | 'opening' | 'viewer' | 'done'>('idle')
  const rect = shallowRef<SpotlightRect | null>(null)
  const viewport = shallowRef({ width: 0, height: 0 })
  const fresh = createFreshMessages()
  let photoId = ''
  let timer: ReturnType<typeof setTimeout> | undefined

  function light(measure: Measure, { pauseMs, times }: typeof IN_CHAT, onFound?: () => void): void {
    clearTimeout(timer)
    // In a wide window the phone stands in the middle, and places count from its edges.
    const phone = document.body.getBoundingClientRect()
    const target = measure()
    viewport.value = { width: phone.width, height: phone.height }
    rect.value =
      target &&
      lensIntroSpotlightRect(
        {
          top: target.top - phone.top,
          left: target.left - phone.left,
          width: target.width,
          height: target.height,
        },
        viewport.value,
      )
    if (rect.value) onFound?.()
    else if (times > 0) {
      timer = setTimeout(() => light(measure, { pauseMs, times: times - 1 }, onFound), pauseMs)
    }
  }

  function remeasure(): void {
    if (step.value === 'photo' && !viewedId()) {
      if (messages().some(({ id }) => id === photoId)) light(() => options.measurePhoto(photoId), IN_CHAT)
      else end('idle')
    } else if (step.value === 'opening') {
      light(options.measureViewedPhoto, IN_VIEWER, () => (step.value = 'viewer'))
    } else if (step.value === 'viewer') light(options.measureViewedPhoto, IN_VIEWER)
  }

  function end(how: 'idle' | 'done'): void {
    clearTimeout(timer)
    step.value = how
    rect.value = null
    photoId = ''
  }

  watch(conversationId, () => end('idle'))
  // Before the messages are drawn: a photo from the cache is loaded at once.
  watch(
    [messages, conversationId, isEntering],
    () => fresh.sync(messages(), { conversationId: conversationId(), isEntering: isEntering() }),
    { immediate: true },
  )
  watch(messages, remeasure, { flush: 'post' })
  watch(
    viewedId,
    (id) => {
      if (step.value === 'photo' && id === photoId) {
        markLensIntroSeen(getSessionUserId() ?? '')
        step.value = 'opening'
        rect.value = null
      } else if (step.value === 'opening' || step.value === 'viewer') end('done')
      remeasure()
    },
    { flush: 'post' },
  )

  // The scrolling list says so only here.
  const listen = { capture: true, passive: true }
  window.addEventListener('scroll', onScroll, listen)
  window.addEventListener('resize', remeasure)
  function onScroll(): void {
    if (step.value === 'photo') remeasure()
  }
  onScopeDispose(() => {
    clearTimeout(timer)
    window.removeEventListener('scroll', onScroll, listen)
    window.removeEventListener('resize', remeasure)
  })

  return {
    rect,
    viewport,
    isInViewer: computed(() => step.value === 'viewer'),
    isVisible: computed(
      () => rect.value !== null && (step.value === 'viewer' || (step.value === 'photo' && viewedId() === '')),
    ),
    /** A long press on the lit photo would open its menu below. */
    blocksLongPress: computed(() => step.value === 'photo' && rect.value !== null),
    async onImageLoaded(messageId: string): Promise<void> {
      if (step.value !== 'idle' || !fresh.has(messageId) || options.isReadOnly()) return
      if (isLensIntroSeen(getSessionUserId() ?? '')) return
      fresh.forget()
      photoId = messageId
      step.value = 'photo'
      await nextTick()
      remeasure()
    },
    /** The user has found out. */
    onViewerHeld(): void {
      if (step.value === 'opening' || step.value === 'viewer') end('done')
    },
  }
}

/*
 * Keeps no mark state of its own: isHidden is derived from meUser, and both requests go through
 * ask, which lets one run at a time. Bringing the mark back is requested at once, while hiding it
 * first opens the notice and waits for acknowledge.
 */
import { computed, ref } from 'vue'
import { ackAiExplicitMark, markAiExplicitMarkOpened } from '@/core/compliance/acknowledgements'
import { applyMeFromLoginResponse, meUser } from '@/platform/me-record'

/** The mark on AI photos, which the user may turn off after reading what then is their own duty. */
export function useAiWatermark() {
  const isNoticeOpen = ref(false)
  const isBusy = ref(false)
  const isHidden = computed(() => Boolean(meUser.value?.aiExplicitMarkAckAt))

  /** A request that fails changes nothing. */
  async function ask(request: typeof ackAiExplicitMark, expectsHidden: boolean): Promise<boolean> {
    if (isBusy.value) return false
    isBusy.value = true
    try {
      const user = await request()
      // The answer must show the state that was asked for. If acknowledge gets a user without
      // aiExplicitMarkAckAt, ask returns false, meUser isn't touched and the notice stays open.
      if (!user || Boolean(user.aiExplicitMarkAckAt) !== expectsHidden) return false
      applyMeFromLoginResponse({ user }, user.id)
      return true
    } catch (error) {
      console.debug('[cw-preview] watermark unchanged', error)
      return false
    } finally {
      isBusy.value = false
    }
  }

  return {
    isNoticeOpen,
    isBusy,
    isHidden,
    closeNotice: (): void => void (isNoticeOpen.value = false),
    async toggle(): Promise<void> {
      if (isHidden.value) await ask(markAiExplicitMarkOpened, false)
      else if (!isBusy.value) isNoticeOpen.value = true
    },
    async acknowledge(): Promise<void> {
      if (await ask(ackAiExplicitMark, true)) isNoticeOpen.value = false
    },
  }
}

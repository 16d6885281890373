/*
 * Guards the letter's length and the choice of its tier. takeBody measures new text against the
 * current tier, while chooseTier checks a choice from the menu and may first wait for a one-time
 * explanation. Both work on the shared compose state, and the two flags returned here tell the
 * page which notice is open.
 */
import { onBeforeUnmount, ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { isSeen, markSeen } from '@/platform/seen-marks'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { LetterCompose } from './use-letter-compose'

const NOTICE_MS = 1900

/** How long the letter may be, and what a longer one costs. */
export function useLetterTiers(compose: LetterCompose, dismissKeyboard: () => void) {
  const { letter, tier, catalog, isTierMenuOpen, isSwitched, isTopPage } = compose
  const { alert } = useDialog()
  const isNoticeOpen = ref(false)
  const isLengthNoticeShown = ref(false)
  let hiding: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(hiding))

  function showLengthNotice(): void {
    // A second notice within 1900 ms restarts the countdown; the earlier timer would otherwise
    // hide it too soon.
    clearTimeout(hiding)
    isLengthNoticeShown.value = true
    hiding = setTimeout(() => (isLengthNoticeShown.value = false), NOTICE_MS)
  }

  /** False for a text that is too long for the letter, which then keeps what it had; it may always shrink. */
  function takeBody(text: string): boolean {
    const limit = tier.value?.maxChars ?? Infinity
    if (text.length >= limit) showLengthNotice()
    // With a limit of 100 and 120 characters in the letter, 119 are taken and 120 refused. At
    // exactly 100 the notice shows, but the text is kept.
    if (text.length > limit && text.length >= letter.body.length) return false
    letter.body = text
    return true
  }

  async function chooseTier(tierKey: string): Promise<void> {
    const chosen = catalog.value.tiers.find((each) => each.tierKey === tierKey)
    if (letter.pending || isNoticeOpen.value || tierKey === letter.tierKey) {
      isTierMenuOpen.value = false
      return
    }
    if (!chosen) return
    if (letter.body.length > chosen.maxChars) return showLengthNotice()
    isTierMenuOpen.value = false
    if (!(await explainTiers())) return
    // The letter may have changed while the explanation was open, so both conditions are checked
    // again.
    if (!letter.pending && letter.body.length <= chosen.maxChars) letter.tierKey = tierKey
  }

  /** Once for each user; false when the page was left meanwhile. */
  async function explainTiers(): Promise<boolean> {
    const key = `cw:letter-tier-notice:v1:${getSessionUserId() ?? ''}`
    if (isSeen(key)) return true
    isNoticeOpen.value = true
    dismissKeyboard()
    await alert({
      title: '切换信的规格',
      message: '可以使收信人回复更长的内容和语音（高规格消耗等额电池）',
      confirmText: '知道了',
      overlayClass: 'la-utility-panel',
    })
    isNoticeOpen.value = false
    // Returning here leaves the notice unmarked, so it comes up again at the next choice.
    if (isSwitched.value || !isTopPage.value) return false
    markSeen(key)
    return true
  }

  return { isNoticeOpen, isLengthNoticeShown, showLengthNotice, takeBody, chooseTier }
}

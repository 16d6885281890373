/*
 * Takes a friend's code from typing to the final toast. type fills code, canSubmit follows from
 * it, and submit runs the warning check, the confirmation, the redemption and the reload in that
 * order. isSubmitting spans all of these steps, so only one submission runs at a time.
 */
import { computed, ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { checkInviteRedeemWarning, redeemInviteCode, type InviteRewardsSummary } from './invite-reward-api'

const CODE = /^[A-Z0-9]{4,16}$/

const doneText = (status: string, amount: number): string =>
  status === 'SUPPRESSED' ? '邀请码已填写' : `填写成功，已获得 ${amount} 个小电池`

/**
 * Entering a friend's code, once in a lifetime. `reload` brings the page up to date, whatever was answered, and
 * tells what the code has brought.
 */
export function useRedeem(isOpen: () => boolean, reload: () => Promise<InviteRewardsSummary['redeemed']>) {
  const { confirm } = useDialog()
  const code = ref('')
  const isSubmitting = ref(false)
  const canSubmit = computed(() => isOpen() && !isSubmitting.value && CODE.test(code.value))

  /** Letters that are still being composed stay as they are. */
  function type(event: Event): void {
    const { value } = event.target as HTMLInputElement
    // Lower-case letters still being composed don't match CODE, so canSubmit stays false until
    // they are upper-cased.
    code.value = (event as InputEvent).isComposing ? value : value.trim().toUpperCase()
  }

  async function mayGoOn(): Promise<boolean> {
    let isSuspicious: boolean
    try {
      // If the check fails, nothing is submitted; an unknown risk isn't taken for none.
      isSuspicious = await checkInviteRedeemWarning(code.value)
    } catch {
      showCwGlobalToast('暂时无法提交，请稍后再试')
      return false
    }
    return (
      !isSuspicious ||
      confirm({
        title: '填写邀请',
        message:
          '疑似使用自己的手机互相邀请。继续提交后，这次奖励不会发放，这个邀请码之后也将无法再邀请。确认继续么？',
        confirmText: '继续提交',
        cancelText: '取消',
      })
    )
  }

  async function submit(): Promise<void> {
    // isSubmitting is set before the first await, so a second tap already ends here.
    if (!canSubmit.value) return
    isSubmitting.value = true
    try {
      if (!(await mayGoOn())) return
      const { status, message, rewardAmount } = await redeemInviteCode(code.value)
      showCwGlobalToast(message || doneText(status, rewardAmount))
      // Reached only once the redemption was answered, so a declined warning or a failed request
      // leaves the typed code in place.
      code.value = ''
      await reload()
    } catch (error) {
      // Perhaps only the answer was lost.
      const redeemed = await reload()
      const failure = errorSentence(error, '邀请码填写失败')
      // A redemption found by the reload outweighs the error: its own status and amount make the
      // toast.
      showCwGlobalToast(redeemed ? doneText(redeemed.status, redeemed.rewardAmount) : failure)
    } finally {
      isSubmitting.value = false
    }
  }

  return { code, isSubmitting, canSubmit, type, submit }
}

/*
 * Holds the state of the code dialog and of one-tap claims. `redeem` either claims at once or
 * opens the dialog by setting `selected`; `type` then fills `code`, and `submit` sends it. Both
 * ways go through `take`, which asks the server, shows a toast, reloads and returns the status, or
 * '' when nothing was taken.
 */
import { computed, ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { callOutcome } from '@/platform/call-outcome'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { claimOfficialCodeReward, redeemOfficialCode, type OfficialCodeRedeemResult } from './post-reward-api'
import type { OfficialCodeCampaignItem } from './post-reward-records'

const CODE = /^[A-Z0-9]{4,32}$/

/**
 * Taking a reward, by one tap or by a code. `reload` runs after each try, since only the answer may have been lost,
 * and tells how the reward stands.
 */
export function useTaskCode(reload: (campaignId: string) => Promise<string | undefined>) {
  const selected = ref<OfficialCodeCampaignItem | null>(null)
  const code = ref('')
  const isSubmitting = ref(false)
  const claimingId = ref('')
  const canSubmit = computed(() => !isSubmitting.value && CODE.test(code.value))

  async function take(id: string, ask: () => Promise<OfficialCodeRedeemResult>): Promise<string> {
    const tell = (status: string, message = '') =>
      showCwGlobalToast(message || (status === 'GRANTED' ? '领取成功，奖励已到账' : '奖励正在处理'))
    try {
      const { status, message } = await ask()
      tell(status, message)
      await reload(id)
      return status
    } catch (error) {
      const status = await reload(id)
      // An error counts as success just when no answer came and the reloaded status shows the
      // reward as taken. An error the server did answer with is shown, whatever the status.
      const isTaken = callOutcome(error) === 'unanswered' && (status === 'GRANTED' || status === 'PENDING')
      if (isTaken) tell(status)
      else showCwGlobalToast(errorSentence(error, '领取失败，请稍后再试'))
      return isTaken ? status : ''
    }
  }

  function close(): void {
    if (isSubmitting.value) return
    selected.value = null
    code.value = ''
  }

  async function redeem(item: OfficialCodeCampaignItem): Promise<void> {
    const { id, claimMode } = item.campaign
    if (claimMode !== 'direct') {
      selected.value = item
      code.value = item.redeemed?.code ?? ''
      return
    }
    // One claim at a time for the whole list, not one per item.
    if (claimingId.value) return
    claimingId.value = id
    await take(id, () => claimOfficialCodeReward(id))
    claimingId.value = ''
  }

  /** Letters that are still being composed stay as they are. */
  function type(event: Event): void {
    const { value } = event.target as HTMLInputElement
    // Outside composing, `ab 12` becomes `AB12`, which `CODE` accepts; unfinished lowercase
    // letters keep `canSubmit` false.
    code.value = (event as InputEvent).isComposing ? value : value.replace(/\s/g, '').toUpperCase()
  }

  async function submit(): Promise<void> {
    if (!canSubmit.value || !selected.value) return
    isSubmitting.value = true
    const status = await take(selected.value.campaign.id, () => redeemOfficialCode(code.value))
    // Must come before `close`, which does nothing while a submission is running. After a failure
    // the dialog stays open with its code.
    isSubmitting.value = false
    if (status === 'GRANTED' || status === 'PENDING') close()
  }

  return { selected, code, isSubmitting, claimingId, canSubmit, redeem, type, submit, close }
}

/*
 * Reads and claims the monthly trial and derives the button from the last answer and two flags.
 * Both requests store their answer in the same trial object, and a claim that fails reads the
 * state again before it shows a message.
 */
import { computed, ref, shallowRef } from 'vue'
import {
  claimMonthlyOwnerTrial,
  getMonthlyOwnerTrial,
  type MonthlyOwnerTrial,
} from '../data/marketing-rewards-api'
import type { StorePage } from './store-page'

export function useMonthlyTrial(page: StorePage) {
  const trial = shallowRef<MonthlyOwnerTrial | null>(null)
  const isLoading = ref(false)
  const isClaiming = ref(false)
  const failure = ref('')

  // The first match wins, so a claimed trial says so even while something is loading.
  const buttonText = computed(() => {
    if (trial.value?.claimed) return '已领取'
    if (isClaiming.value) return '领取中...'
    if (isLoading.value) return '读取中...'
    return trial.value?.qualification?.enabled === false ? '暂未开启' : '免费领取体验资格'
  })
  // Compares with the offer's own text, so both strings have to change together; otherwise the
  // button stays disabled.
  const isDisabled = computed(() => buttonText.value !== '免费领取体验资格')

  // Leaves an older failure in place; load and claim clear it before they start. When this fails
  // inside a claim, its message stays, because claim fills failure only if it is empty.
  async function read(): Promise<void> {
    isLoading.value = true
    try {
      trial.value = await getMonthlyOwnerTrial()
    } catch {
      failure.value = '暂时无法读取领取状态'
    } finally {
      isLoading.value = false
    }
  }

  function load(): Promise<void> {
    failure.value = ''
    return read()
  }

  async function claim(): Promise<void> {
    if (isDisabled.value) return
    isClaiming.value = true
    failure.value = ''
    try {
      trial.value = await claimMonthlyOwnerTrial()
      if (page.isMounted()) page.showToast('已领取')
    } catch (error) {
      // Object() keeps the look at code from throwing when the error is null or undefined.
      const isClosed = Object(error).code === 'monthly_owner_trial_disabled'
      await read()
      // Perhaps only the answer was lost.
      if (trial.value?.claimed) page.showToast('已领取')
      else failure.value ||= isClosed ? '活动暂未开启' : '领取失败，请稍后重试'
    } finally {
      isClaiming.value = false
    }
  }

  return { trial, failure, buttonText, isDisabled, load, claim }
}

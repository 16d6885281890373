/*
 * Switches the inner voice between the original and Chinese, requesting a translation when there
 * is none yet. wantsChinese holds the choice, while isAwaited remembers that a requested
 * translation is still being made. Its result can come from the request itself, from a later
 * change to the moment, or from a stall, and each way ends in settle.
 */
import { computed, ref, watch } from 'vue'
import { meUser } from '@/platform/me-record'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { MomentText } from '../data/moment-records'
import { momentInnerVoiceView, momentTextState } from './inner-voice-view'
import { isProcessingStatus } from './moment-states'
import type { MomentFeed } from './use-moment-feed'

/** The inner voice in the character's own words, or in Chinese. */
export function useMomentTranslation(feed: MomentFeed) {
  const { api, characterId, moment, recordId, stalled } = feed
  const task = feed.tasks.translation
  const isAutomatic = () => meUser.value?.autoTranslate === true

  const wantsChinese = ref(isAutomatic())
  /** Shown as soon as it is there. */
  const isAwaited = ref(false)
  const view = computed(() => momentInnerVoiceView(moment.value, wantsChinese.value))
  const isBusy = computed(
    () =>
      task.isRunning.value || (isProcessingStatus(moment.value?.innerVoiceZh.status) && !stalled.translation),
  )

  // Clearing isAwaited first means one request is reported once, whichever route brings the
  // result.
  function settle(isShown: boolean): void {
    isAwaited.value = false
    if (isShown) wantsChinese.value = true
    else showCwGlobalToast('翻译失败，请重试')
  }

  async function toggle(): Promise<void> {
    if (isBusy.value || !view.value.canToggle) return
    // With Chinese text at hand this is a plain switch and sends nothing. It also ends any
    // waiting, so a late result doesn't override the choice just made.
    if (view.value.showingChinese || view.value.chineseText) {
      wantsChinese.value = !view.value.showingChinese
      isAwaited.value = false
      return
    }
    if (recordId.value && moment.value?.canRequestInnerVoiceZh) await request(recordId.value)
  }

  async function request(id: string): Promise<void> {
    feed.resetPolling()
    stalled.translation = false
    await task.run(async (isCurrent) => {
      try {
        const innerVoiceZh = await api.requestInnerVoiceZh(characterId(), id)
        if (!isCurrent()) return
        feed.patch({ innerVoiceZh })
        // The watcher on innerVoiceZh runs after this synchronous stretch. For a finished answer
        // settle has cleared isAwaited by then, so check doesn't report it a second time.
        if (innerVoiceZh.status === 'processing') isAwaited.value = true
        else settle(momentTextState(innerVoiceZh) === 'show')
      } catch {
        if (isCurrent()) settle(false)
      } finally {
        if (isCurrent()) feed.schedulePoll()
      }
    })
  }

  function check(text: MomentText | undefined): void {
    // A text nobody is waiting for counts as 'wait', so changes from elsewhere neither switch the
    // view nor raise a toast.
    const state = text && isAwaited.value ? momentTextState(text) : 'wait'
    if (state !== 'wait') settle(state === 'show')
  }

  // A new record or a changed preference discards the manual choice and falls back to the user's
  // automatic setting.
  watch([recordId, isAutomatic], () => {
    wantsChinese.value = isAutomatic()
    isAwaited.value = false
  })
  watch(() => moment.value?.innerVoiceZh, check)
  watch(
    () => stalled.translation,
    (hasStalled) => hasStalled && isAwaited.value && settle(false),
  )

  return { view, isBusy, toggle }
}

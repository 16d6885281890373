/*
 * Starts a completion on the server, asks until it is generated or failed, hands the blocks to the
 * stage through the bridge, and keeps the job's id in session storage for a reloaded page. begin
 * and retry lead to request, a stored id leads to resume, and both can go through poll to apply.
 * Each raises generation and compares its own number after waiting, so an outdated run stops
 * without touching the flags. Hiding the mask doesn't stop the job.
 */
import { nextTick, onScopeDispose, readonly, ref, watch, type Ref } from 'vue'
import { useTuijian } from '@/core/root/use-tuijian'
import { getSessionUserId, sessionUserId } from '@/core/session/access'
import { registerOverlayBackHandler } from '@/platform/back-button'
import { fetchWriterDetailCompletion, type WriterDetailCompletion } from '../../../data/detail-completion-api'
import { useCompletionProgress } from './completion-progress'
import {
  isCharacterStillWritten,
  readDetailCompletionResume,
  writeDetailCompletionResume,
} from './completion-resume'
import type { WriterDetailCompletionBridge } from './detail-completion-bridge'
import { useDetailQuote } from './use-detail-quote'

/** Between two questions; the last one stays. */
export const DETAIL_COMPLETION_POLL_DELAYS_MS = [2000, 3000, 5000, 8000]

interface Parts {
  /** The stage that shows the texts is open. */
  active: Ref<boolean>
  /** The flow offers completions at all. */
  priced: Ref<boolean>
  bridge: WriterDetailCompletionBridge
}

const isUnknownJob = (error: unknown) => error instanceof Error && error.message === 'completion_not_found'

/** Has the server write what is missing of a character's description, also across a reload of the page. */
export function useWriterDetailCompletion({ active, priced, bridge }: Parts) {
  const { quoteAmount, load: loadQuote } = useDetailQuote(active, priced)
  const { progress, ...animation } = useCompletionProgress()
  const maskVisible = ref(false)
  const failed = ref(false)
  /** What an older request still brings is dropped. */
  let generation = 0
  let isInFlight = false
  let isReroll = false
  const waits = new Set<ReturnType<typeof setTimeout>>()

  onScopeDispose(() => {
    generation += 1
    for (const wait of waits) clearTimeout(wait)
  })

  /** For a reload of the page; '' when there is nothing to wait for. */
  function keep(id: string): void {
    const userId = getSessionUserId()
    if (userId) writeDetailCompletionResume(userId, { id, replace: isReroll })
  }

  // A failure shows the mask even if it was dismissed before; success hides it. Either way the
  // stored id goes, so a reload doesn't take the job up again.
  function end(outcome: 'done' | 'failed'): void {
    isInFlight = false
    animation.stop()
    failed.value = maskVisible.value = outcome === 'failed'
    keep('')
  }

  function showRunning(): void {
    failed.value = false
    maskVisible.value = true
    if (!animation.isRunning()) animation.start()
  }

  async function apply({ blocks }: WriterDetailCompletion): Promise<void> {
    const mine = generation
    animation.stop()
    // The amount is null until the new quote arrives, so begin is refused for that time.
    void loadQuote()
    // The stage was left: the job waits in the store until it is back.
    if (!bridge.ready) return
    // 'unchanged' counts as success here: the job is over even if nothing had to be written.
    if (bridge.apply(blocks, isReroll) === 'rejected') return end('failed')
    // Forgotten before the closing animation, or a reload during it would apply the same answer a
    // second time.
    keep('')
    if (maskVisible.value) {
      await nextTick()
      await animation.finish()
    }
    // A newer request may have begun during the animation, and its flags mustn't be reset from
    // here.
    if (mine === generation) end('done')
  }

  const pause = (attempt: number) =>
    new Promise<void>((resolve) => {
      // Attempts 0, 1 and 2 wait 2000, 3000 and 5000 ms; from attempt 3 on it is 8000 ms.
      const wait = setTimeout(
        () => {
          waits.delete(wait)
          resolve()
        },
        DETAIL_COMPLETION_POLL_DELAYS_MS.at(Math.min(attempt, DETAIL_COMPLETION_POLL_DELAYS_MS.length - 1)),
      )
      waits.add(wait)
    })

  async function poll(id: string, mine: number): Promise<void> {
    for (let attempt = 0; mine === generation; attempt += 1) {
      try {
        const job = await fetchWriterDetailCompletion(id)
        if (mine !== generation) return
        if (job.status === 'failed') return end('failed')
        if (job.status === 'generated') return await apply(job)
      } catch (error) {
        if (mine !== generation) return
        // Other errors, such as a lost connection, fall through to the pause and the question is
        // asked again, with no limit on the attempts.
        if (isUnknownJob(error)) return end('failed')
      }
      await pause(attempt)
    }
  }

  async function request(): Promise<void> {
    // Raised before the snapshot is checked, so older runs are outdated even when there is nothing
    // to send.
    const mine = (generation += 1)
    const snapshot = bridge.snapshot(isReroll)
    if (!snapshot) {
      failed.value = maskVisible.value = false
      return
    }
    isInFlight = true
    failed.value = false
    maskVisible.value = true
    animation.start()
    try {
      const { completionId } = await useTuijian().actions.createWriterDetailCompletion(snapshot)
      // Also when the page is gone by now: it's paid, and belongs to what was written there.
      if (completionId && (mine === generation || isCharacterStillWritten(getSessionUserId())))
        keep(completionId)
      if (mine !== generation) return
      if (!completionId) throw new Error('completion_id_missing')
      await poll(completionId, mine)
    } catch {
      if (mine === generation) end('failed')
    }
  }

  function begin(reroll = false): void {
    if (!bridge.ready || quoteAmount.value === null) return
    // The running job keeps its own mode: the reroll argument is ignored here, and no second
    // request is sent.
    if (isInFlight) {
      maskVisible.value = true
      return
    }
    isReroll = reroll
    void request()
  }

  async function resume(id: string, replace: boolean): Promise<void> {
    const mine = (generation += 1)
    isReroll = replace
    isInFlight = true
    failed.value = false
    try {
      const job = await fetchWriterDetailCompletion(id)
      if (mine !== generation) return
      if (job.status === 'generated') return await apply(job)
      // A job that failed before the page was loaded again just loses its stored id; no failure is
      // shown for it.
      if (job.status === 'failed') return end('done')
    } catch (error) {
      if (mine !== generation) return
      if (isUnknownJob(error)) return end('done')
    }
    // The stage was closed while the server was asked. The id stays in the store, and the watcher
    // below resumes the job when the stage opens again.
    if (!active.value) {
      isInFlight = false
      return
    }
    showRunning()
    await poll(id, mine)
  }
  watch(
    [active, sessionUserId, () => bridge.ready],
    ([isActive, userId, isReady]) => {
      // While the mask is visible a job is being followed or a failure shown, so the store isn't
      // read.
      if (!isActive || !userId || !isReady || maskVisible.value) return
      const { id, replace } = readDetailCompletionResume(userId)
      if (id) void resume(id, replace)
    },
    { immediate: true },
  )

  function dismiss(): boolean {
    // Tells whether there was a mask to hide; a job in flight goes on and may still apply its
    // answer.
    const wasVisible = maskVisible.value
    maskVisible.value = false
    return wasVisible
  }
  watch(maskVisible, (isVisible, _before, onCleanup) => {
    // The back handler is registered for as long as the mask is visible; the cleanup removes it
    // when the mask goes or the scope ends.
    if (isVisible) onCleanup(registerOverlayBackHandler(dismiss))
  })

  return {
    quoteAmount: readonly(quoteAmount),
    maskVisible: readonly(maskVisible),
    failed: readonly(failed),
    progress,
    begin,
    // Goes straight to request with isReroll as it was, so a failed reroll is retried as a reroll.
    retry: (): void => void request(),
    dismiss,
  }
}

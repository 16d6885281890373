/*
 * Sends one request for a photo and then follows the job by polling. `submit` stores the created
 * job; the watcher at the end sees it as processing while the page is watched, and `poll` passes
 * each answer to `update` until the status changes. Two guards keep late answers out: `submission`
 * tells whether the user still waits for the request, and `latest` whether a chain of polls is
 * still the valid one. `reset` only lets go of the job here and tells the server nothing.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import {
  WriterPortraitCreateRejectedError,
  type WriterPortraitJob,
  type WriterPortraitRequest,
} from '@/characters/data/writer-portraits'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { callOutcome } from '@/platform/call-outcome'

const POLL_MS = 2000

/** One photo on its way: asked for, followed, and left to itself when the user goes on to something else. */
export function usePortraitJob(
  isWatched: () => boolean,
  onLensGone: (request: WriterPortraitRequest) => void,
) {
  const { createWriterPortraitJob, getWriterPortraitJob } = useCharactersRest()
  const job = shallowRef<WriterPortraitJob | null>(null)
  const submission = ref<'idle' | 'current' | 'background'>('idle')
  const startedAt = ref(0)
  const submitFailed = ref(false)
  /** What the user can do about it. */
  const refusal = ref('')
  const submitUnknown = ref(false)
  const unknownRecordsChecked = ref(false)

  async function submit(request: WriterPortraitRequest): Promise<void> {
    submission.value = 'current'
    startedAt.value = Date.now()
    submitFailed.value = submitUnknown.value = unknownRecordsChecked.value = false
    // The user may go on while the request is on its way.
    const isCurrent = () => (submission.value as string) === 'current'
    try {
      const created = await createWriterPortraitJob(request)
      // After a reset the created job isn't taken over, but the finally block still runs and ends
      // the submission.
      if (!isCurrent()) return
      const createdAt = Date.parse(created.createdAt)
      // An unreadable date gives NaN, which fails the comparison and leaves the local time. The
      // smaller value wins: 10:00:05 here and 10:00:03 from the server give 10:00:03.
      if (createdAt > 0) startedAt.value = Math.min(startedAt.value, createdAt)
      job.value = created
    } catch (error) {
      const isRefused = error instanceof WriterPortraitCreateRejectedError || callOutcome(error) === 'refused'
      if ((error as { code?: unknown }).code === 'invalid_image_lens') onLensGone(request)
      refusal.value = String(error).includes('battery_insufficient') ? '电量不足，补充小电池后再试。' : ''
      submitFailed.value = isRefused && isCurrent()
      // Without a clear refusal the server may have taken the request, so this counts as unknown
      // and not as failed.
      submitUnknown.value = !isRefused
    } finally {
      submission.value = 'idle'
    }
  }

  function update(next: WriterPortraitJob): void {
    // Takes news only for the job held, and only while it is processing, so a late answer can't
    // reopen a finished job or bring back one that was reset.
    if (job.value?.id === next.id && job.value.status === 'processing') job.value = next
  }

  /** The photo goes on being made; the records have it. */
  function reset(): void {
    if (submission.value === 'current') submission.value = 'background'
    job.value = null
    submitFailed.value = false
  }

  let polling: ReturnType<typeof setTimeout> | undefined
  let latest = 0
  const pause = () => {
    // Clearing the timer isn't enough: while a question is under way no timer is set, and only the
    // raised number stops its answer.
    latest += 1
    clearTimeout(polling)
  }
  async function poll(id: string, mine: number): Promise<void> {
    // The next question may be answered.
    const answer = await getWriterPortraitJob(id).catch(() => null)
    if (mine !== latest) return
    if (answer) update(answer)
    // Set after the answer, so the questions of one chain never overlap. It is set after a final
    // status too; the watcher runs a little later and clears it through `pause`.
    polling = setTimeout(() => void poll(id, mine), POLL_MS)
  }
  watch(
    () => (isWatched() && job.value?.status === 'processing' ? job.value.id : ''),
    (id) => {
      pause()
      if (id) void poll(id, latest)
    },
  )
  onBeforeUnmount(pause)

  return {
    job,
    submission,
    startedAt,
    submitFailed,
    refusal,
    submitUnknown,
    unknownRecordsChecked,
    hasFailed: computed(() => submitFailed.value || job.value?.status === 'failed'),
    submit,
    update,
    reset,
  }
}

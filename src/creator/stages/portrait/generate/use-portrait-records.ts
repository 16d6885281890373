/*
 * Loads the list of photo jobs and merges it with the job that the flow follows by itself. Every
 * change of the watched inputs starts `load` anew, and `load` begins with `pause`, which makes the
 * earlier request invalid and clears the timer, so one chain runs at a time. News goes the other
 * way too: if the list knows that the followed job has ended, `onJobUpdated` hands that on.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { WriterPortraitJob } from '@/characters/data/writer-portraits'
import { useCharactersRest } from '@/core/root/use-characters-rest'

const AGAIN_MS = 2000

interface Parts {
  active: () => boolean
  /** The one that the flow follows by itself. */
  job: () => WriterPortraitJob | null
  submitting: () => boolean
  /** Somebody waits to hear whether the last request has arrived. */
  checkSubmission: () => boolean
  onJobUpdated: (job: WriterPortraitJob) => void
  onSubmissionChecked: () => void
}

/** All photos that the user has had made, as long as the page is open. */
export function usePortraitRecords(parts: Parts) {
  const { listWriterPortraitJobs } = useCharactersRest()
  const loaded = shallowRef<WriterPortraitJob[]>([])
  const isFirstLoad = ref(true)
  const hasFailed = ref(false)
  let latest = 0
  let again: ReturnType<typeof setTimeout> | undefined

  const jobs = computed(() => {
    const current = parts.job()
    if (!current) return loaded.value
    const others = loaded.value.filter(({ id }) => id !== current.id)
    if (current.status === 'failed') return others
    const listed = loaded.value.find(({ id }) => id === current.id)
    if (!listed) return [current, ...others]
    // Keeps the job's place in the list. The followed version replaces a processing entry only, so
    // an entry that is already finished isn't set back.
    return loaded.value.map((job) => (job === listed && job.status === 'processing' ? current : job))
  })

  function pause(): void {
    latest += 1
    clearTimeout(again)
  }

  async function load(): Promise<void> {
    pause()
    if (!parts.active()) return
    const mine = latest
    // Read before the request, because only a list asked for after the question came up can settle
    // it.
    const isCheck = parts.checkSubmission()
    try {
      const answer = await listWriterPortraitJobs()
      if (mine !== latest) return
      loaded.value = answer
      hasFailed.value = false
      const current = parts.job()
      const known = current && answer.find(({ id }) => id === current.id)
      if (known && current.status === 'processing' && known.status !== 'processing') parts.onJobUpdated(known)
      if (isCheck) parts.onSubmissionChecked()
      // The flow polls its own job, so only other running jobs make the list load again.
      const isOtherRunning = answer.some(({ id, status }) => status === 'processing' && id !== current?.id)
      if (isOtherRunning) again = setTimeout(load, AGAIN_MS)
    } catch {
      if (mine !== latest) return
      // A list loaded earlier stays on the screen, and the failure shows only when there is
      // nothing else.
      hasFailed.value = !loaded.value.length
      again = setTimeout(load, AGAIN_MS)
    }
    isFirstLoad.value = false
  }

  watch(
    () => [parts.active(), parts.job()?.id, parts.job()?.status, parts.submitting(), parts.checkSubmission()],
    () => {
      const current = parts.job()
      // Takes the failed job out at once; otherwise it would show up again if the flow let go of
      // it before the new list arrived.
      if (current?.status === 'failed') loaded.value = loaded.value.filter(({ id }) => id !== current.id)
      void load()
    },
    { immediate: true },
  )
  onBeforeUnmount(pause)

  return { jobs, isFirstLoad, hasFailed }
}

/*
 * Runs the fetches of conversations' newest pages as jobs that several callers can share. A job is
 * registered under its key, started at once for an interactive caller or queued as a prewarm, and
 * leaves the registry when its fetch ends. Prewarms take turns in a single slot,
 * `prewarmMessagePageActive`, which has to be released for the queue to move on. A job can also be
 * given up after a time, which frees its listeners and the slot without ending a fetch under way.
 */
import { archiveWriteMark, nextTailFetchSerial } from '../archive/archive-marks'
import { fetchNewestPage } from '../fetch-newest-page'
import type { ChatContext, InitialMessagePageJob } from './context'

/** The job that fetches the conversation's newest page: the one under way, or a new one. */
export function fetchInitialMessagePage(
  chat: ChatContext,
  conversationLocalId: string,
  historyOnly: boolean,
  mode: 'interactive' | 'prewarm',
): InitialMessagePageJob {
  const registered = chat.initialMessagePageJobs.get(
    initialMessagePageJobKey(chat, conversationLocalId, historyOnly),
  )
  const job = registered ?? createInitialMessagePageJob(chat, conversationLocalId, historyOnly)
  if (mode === 'interactive') {
    // A queued prewarm that somebody now needs leaves the queue and starts without waiting for the
    // slot. If it is already running, the start does nothing and the caller shares its promise.
    removeFromQueue(chat, job)
    startInitialMessagePageJob(chat, job, false)
  } else if (!registered) {
    // Only a new job is queued; one that is registered already waits, runs or has an interactive
    // caller.
    chat.prewarmMessagePageQueue = [...chat.prewarmMessagePageQueue, job]
    pumpPrewarmMessagePageQueue(chat)
  }
  return job
}

export function createInitialMessagePageJob(
  chat: ChatContext,
  conversationLocalId: string,
  historyOnly: boolean,
): InitialMessagePageJob {
  let resolve!: InitialMessagePageJob['resolve']
  let reject!: InitialMessagePageJob['reject']
  // The executor runs within the constructor, so both functions are set before they are put into
  // the job below.
  const promise: InitialMessagePageJob['promise'] = new Promise((...settle) => ([resolve, reject] = settle))
  // Everyone who waits gets the error; nobody may be waiting any more.
  promise.catch(() => undefined)
  const key = initialMessagePageJobKey(chat, conversationLocalId, historyOnly)
  const job: InitialMessagePageJob = {
    key,
    conversationLocalId,
    historyOnly,
    started: false,
    background: false,
    writtenAfter: 0,
    fetchSerial: 0,
    promise,
    resolve,
    reject,
  }
  chat.initialMessagePageJobs.set(key, job)
  return job
}

export function startInitialMessagePageJob(
  chat: ChatContext,
  job: InitialMessagePageJob,
  background: boolean,
): void {
  if (job.started) return
  job.started = true
  job.background = background
  // Both marks are taken just before the fetch and not when the job is created, since a prewarm
  // may have waited in the queue for a while.
  job.writtenAfter = archiveWriteMark()
  job.fetchSerial = nextTailFetchSerial()
  job.armGiveUp?.()
  // Whoever waits may ask again at once and must not meet the finished job.
  const finish = (settle: () => void) => {
    unregister(chat, job)
    settle()
    releasePrewarmSlot(chat, job)
  }
  fetchNewestPage(chat, job.conversationLocalId, job.historyOnly).then(
    (page) => finish(() => job.resolve(page)),
    (error) => finish(() => job.reject(error)),
  )
}

/** Starts the next prewarm when none is running. */
export function pumpPrewarmMessagePageQueue(chat: ChatContext): void {
  while (!chat.prewarmMessagePageActive) {
    const [job, ...waiting] = chat.prewarmMessagePageQueue
    if (!job) return
    chat.prewarmMessagePageQueue = waiting
    // Such a job was started by someone else or is no longer registered. The slot is still free,
    // so the loop tries the next one.
    if (job.started || chat.initialMessagePageJobs.get(job.key) !== job) continue
    // Taken before the start; it also ends the loop, until `releasePrewarmSlot` pumps again.
    chat.prewarmMessagePageActive = true
    startInitialMessagePageJob(chat, job, true)
  }
}

/**
 * Empties the queue and rejects the jobs that were waiting in it. A prewarm that is already
 * running isn't touched and releases its slot when it ends.
 */
export function cancelQueuedMessagePrewarms(chat: ChatContext): void {
  const queued = chat.prewarmMessagePageQueue
  chat.prewarmMessagePageQueue = []
  for (const job of queued) if (!job.started) discard(chat, job, 'wechat_context_changed')
}

/** Gives the job up after this time, counted from the start of its fetch. */
export function armSentencePullGiveUp(chat: ChatContext, job: InitialMessagePageJob, ms: number): void {
  // A timer that is running is not restarted, so later callers can't put off the end.
  if (job.giveUpTimer || chat.sentencePullsGivenUp.has(job)) return
  const arm = () => {
    job.armGiveUp = undefined
    job.giveUpTimer = setTimeout(() => {
      job.giveUpTimer = undefined
      giveUpSentencePull(chat, job)
    }, ms)
  }
  // A waiting job keeps the first timer asked for. With 5000 ms and 3 seconds in the queue, it is
  // given up 8 seconds after this call.
  if (job.started) arm()
  else job.armGiveUp ??= arm
}

/** Releases everyone who waits for the list's sake; a page that comes after all is dropped. */
export function giveUpSentencePull(chat: ChatContext, job: InitialMessagePageJob): void {
  if (chat.sentencePullsGivenUp.has(job)) return
  chat.sentencePullsGivenUp.add(job)
  // Taken off the job before they are called, so no listener is released twice.
  const listeners = job.giveUpListeners ?? []
  job.giveUpListeners = undefined
  for (const release of listeners) release()
  // A running fetch goes on: the job stays registered and its promise still settles, but the next
  // prewarm needn't wait for it. A job that hasn't started is rejected, as nothing would ever
  // settle it.
  if (job.started) {
    releasePrewarmSlot(chat, job)
  } else {
    removeFromQueue(chat, job)
    discard(chat, job, 'wechat_sentence_pull_gave_up')
  }
}

/** A job of an earlier owner is never taken over. */
function initialMessagePageJobKey(
  { contextRevision }: ChatContext,
  conversationLocalId: string,
  historyOnly: boolean,
): string {
  return `${contextRevision}:${historyOnly ? 'history' : 'active'}:${conversationLocalId}`
}

function removeFromQueue(chat: ChatContext, job: InitialMessagePageJob): void {
  chat.prewarmMessagePageQueue = chat.prewarmMessagePageQueue.filter((queued) => queued !== job)
}

function unregister({ initialMessagePageJobs }: ChatContext, job: InitialMessagePageJob): void {
  // The key may belong to a newer job by now, which must stay registered.
  if (initialMessagePageJobs.get(job.key) === job) initialMessagePageJobs.delete(job.key)
}

function discard(chat: ChatContext, job: InitialMessagePageJob, reason: string): void {
  unregister(chat, job)
  job.reject(new Error(reason))
}

function releasePrewarmSlot(chat: ChatContext, job: InitialMessagePageJob): void {
  if (!job.background) return
  // Cleared so that a job releases the slot only once. A prewarm given up at 5 seconds whose page
  // comes at 9 would otherwise free the slot while the next prewarm holds it, and two would run
  // together.
  job.background = false
  chat.prewarmMessagePageActive = false
  pumpPrewarmMessagePageQueue(chat)
}

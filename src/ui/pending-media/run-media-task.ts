/*
 * Moves one media task forward by a single step per call and leaves the timing of the next to the
 * caller, through `runLater`. A task without a job gets a summary job first; later calls look at
 * that job until it has text, and then the chat photo or the circle post goes out. A circle post
 * that needs no words skips the job. Whatever is thrown on the way ends in `fail`, which marks the
 * task as failed.
 */
import {
  failPendingFriendCirclePost,
  pendingPostId,
  upsertPendingFriendCirclePost,
} from '@/apps/feeds/friendcircle/data/pending-posts'
import { getActingCharacterId, getActingVirtualAccountId } from '@/core/session/acting-identity'
import {
  createImageSummaryJob,
  getImageSummaryJob,
  imageSummaryLookContext,
  type ImageSummaryJob,
} from './image-summary-jobs'
import { mediaTaskErrorText } from './media-task-error-text'
import type { CirclePostTask, PendingMediaTask } from './pending-media-task'
import { failPendingMediaTask, patchPendingMediaTask } from './pending-media-tasks'
import { publishFriendCirclePostFromTask } from './publish-circle-post'
import { reportMediaStep } from './report-media-step'
import { sendChatImageFromTask } from './send-chat-image'

const PENDING_PAUSE_MS = 800
const RUNNING_PAUSE_MS = 1500

/**
 * Ids of tasks with a step in progress. It lives in memory only, so after a reload nothing counts
 * as running.
 */
const running = new Set<string>()

/** Takes a task as far as it goes now; `runLater` asks for the next step. */
export async function runPendingMediaTask(
  task: PendingMediaTask,
  runLater: (delayMs: number) => void,
): Promise<void> {
  // Stands before the check below, so that a failed task gets its card in the feed too.
  if (task.surface === 'friendcircle') mirrorPendingFriendCirclePost(task)
  if (task.status === 'failed' || running.has(task.id)) return
  running.add(task.id)
  try {
    // The `await` matters: without it a rejection would miss the `catch`, and `finally` would
    // release the id while the step still works.
    await takeStep(task, runLater)
  } catch (error) {
    fail(task, error)
  } finally {
    running.delete(task.id)
  }
}

/** Pictures for others are put into words first, so that the characters among them can talk about them. */
const needsNoWords = ({ objectKeys, target }: CirclePostTask): boolean =>
  !objectKeys.length || target.visibilityMode === 'private'

async function takeStep(task: PendingMediaTask, runLater: (delayMs: number) => void): Promise<void> {
  const { id, surface } = task
  if (task.surface === 'friendcircle' && needsNoWords(task)) {
    assertMediaTaskIdentity(task)
    return publishFriendCirclePostFromTask(task, '')
  }
  const job = await ensureImageSummaryJob(task)
  if (job.status === 'pending' || job.status === 'running') {
    const isRunning = job.status === 'running'
    patchPendingMediaTask(id, { status: isRunning ? 'summary_running' : 'summary_pending' })
    // An answer given here ends the step, and the id is released before the next one is due.
    return runLater(isRunning ? RUNNING_PAUSE_MS : PENDING_PAUSE_MS)
  }
  if (job.status === 'failed') throw new Error(job.errorCode || job.errorMessage || 'image_summary_failed')
  const summary = job.text.trim()
  if (!summary) throw new Error('image_summary_empty')
  const facts = { taskId: id, surface, jobId: job.id, mode: job.mode, imageCount: task.objectKeys.length }
  reportMediaStep('summary_job_succeeded', facts)
  // Checked after the wait for the words, since the user may have switched identity meanwhile; no
  // `await` lies between this and the call that sends.
  assertMediaTaskIdentity(task)
  if (task.surface === 'wechat') await sendChatImageFromTask(task, summary, runLater)
  else await publishFriendCirclePostFromTask(task, summary)
}

async function ensureImageSummaryJob(task: PendingMediaTask): Promise<ImageSummaryJob> {
  const { id, surface, jobId, objectKeys, summaryRequestId: requestId } = task
  // Read from the task as passed in, so the next call must bring the patched task, or a second job
  // would be created.
  if (jobId) return getImageSummaryJob(jobId)
  const lookContext = imageSummaryLookContext(task)
  const job = await createImageSummaryJob({ objectKeys, requestId, ...(lookContext && { lookContext }) })
  // A job that is already done is noted as pending too; `takeStep` goes by the returned job, not
  // by this status.
  patchPendingMediaTask(id, {
    jobId: job.id,
    status: job.status === 'running' ? 'summary_running' : 'summary_pending',
  })
  const facts = { taskId: id, surface, jobId: job.id, mode: job.mode, imageCount: objectKeys.length }
  reportMediaStep('summary_job_created', facts)
  return job
}

/** What somebody sent is never sent as somebody else. */
function assertMediaTaskIdentity(task: PendingMediaTask): void {
  const [character, account] =
    task.surface === 'wechat'
      ? [task.target.senderCharacterId, task.target.senderVirtualAccountId]
      : [task.target.authorCharacterId, task.target.authorVirtualAccountId]
  const isSame = character === getActingCharacterId() && account === getActingVirtualAccountId()
  // Two missing ids would equal each other, so empty ones are refused as well.
  if (!character || !account || !isSame) throw new Error('media_task_identity_changed')
}

function mirrorPendingFriendCirclePost(task: CirclePostTask): void {
  const { status, finalClientEventId: clientEventId, errorText, createdAt, target } = task
  // The id comes from the client event id, as it does in `fail`, so both reach the same card.
  upsertPendingFriendCirclePost({
    id: pendingPostId(clientEventId),
    clientEventId,
    body: target.body,
    media: target.images,
    status: status === 'failed' ? 'failed' : 'publishing',
    errorText,
    authorDisplayName: target.authorDisplayName,
    authorAvatarUrl: target.authorAvatarUrl,
    authorCharacterId: target.authorCharacterId,
    authorVirtualAccountId: target.authorVirtualAccountId,
    createdAt: new Date(createdAt).toISOString(),
    retryable: true,
  })
}

function fail({ id, surface, finalClientEventId }: PendingMediaTask, error: unknown): void {
  const text = mediaTaskErrorText(error, surface)
  failPendingMediaTask(id, text)
  if (surface === 'friendcircle') failPendingFriendCirclePost(pendingPostId(finalClientEventId), text)
  // The report gets the raw message, the task and its card the text made for the user.
  const said = error instanceof Error ? error.message : String(error)
  reportMediaStep('pending_media_task_failed', { taskId: id, surface, error: said })
}

/*
 * Carries one wish from its pictures to a finished draft: upload, submit, then poll until the
 * draft is generated, has failed or takes too long. State lives in one reactive object for the
 * whole module, so callers of useWishGenerationTask see the same task. Starting or clearing raises
 * a run number, and answers that belong to an older run are dropped. An id per wish is kept until
 * the outcome is known, so that a repeat after a lost answer can be recognized by the server.
 */
import { computed, reactive, readonly, toRefs } from 'vue'
import type { Pronoun } from '@/characters/data/profile-readout-card'
import { isPageVisible, onPageVisibilityChange } from '@/core/gateway/page-visibility'
import { useTuijian } from '@/core/root/use-tuijian'
import { errorSentence } from '@/core/error-sentence'
import { forgetOnUserChange } from '@/core/session/access'
import { callOutcome } from '@/platform/call-outcome'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { hasWished } from '../data/wish-notices'
import type { WishPayload } from '../data/tuijian-actions'
import { WISH_IMAGES_MAX, type WishComposerImage } from './wish-composer-draft'
import { fetchWishDraft, type WishDraft } from './wish-draft'
import { forgetWishId, wishIdFor } from './wish-ids'
import { deleteWishImages, uploadWishImages } from './wish-uploads'

export type WishGenerationPhase = 'idle' | 'preparing' | 'submitting' | 'polling' | 'ready' | 'failed'

export type WishStartRequest =
  | { mode: 'sentence'; wishText: string; images: readonly WishComposerImage[] }
  | { mode: 'template'; sourceTemplateId: string; pronoun?: Pronoun }

interface WishTask {
  /** Under way, or with an outcome that nobody has taken. */
  active: boolean
  /**
   * Goes from idle through preparing, submitting and polling to ready or failed. Polling is
   * skipped when the server already has a generated draft for the wish.
   */
  phase: WishGenerationPhase
  draft: WishDraft | null
  error: string
  errorCode: string
  /** Milliseconds since 1970. */
  startedAt: number
  /** The user went on; the wish does too, unseen. */
  minimized: boolean
  openConfirmRequested: boolean
  recordsRequested: boolean
  pronoun: Pronoun
  source: 'wish' | 'template'
}

/**
 * Waits between questions, by attempt; past the end of the list LAST_DELAY_MS applies.
 */
export const WISH_DRAFT_POLL_DELAYS_MS = [2000, 3000, 5000, 8000, 12_000, 20_000]
export const WISH_GENERATION_TIMEOUT_MS = 300_000
const LAST_DELAY_MS = 20_000
const FAILED_DRAFT = 'wish_draft_failed'
/**
 * Thrown to stop an outdated run; follow swallows it, so it doesn't reach the user.
 */
const SUPERSEDED = 'wish_superseded'
const NO_DRAFT = '生成失败：未返回草稿'
const FAILED = '生成失败，请重试'

const idle = (): WishTask => ({
  active: false,
  phase: 'idle',
  draft: null,
  error: '',
  errorCode: '',
  startedAt: 0,
  minimized: false,
  openConfirmRequested: false,
  recordsRequested: false,
  pronoun: 'Ta',
  source: 'wish',
})

const task = reactive(idle())
const isReady = computed(() => task.phase === 'ready' && task.draft !== null)
/** Whatever an earlier run still waits for means nothing any more. */
let run = 0

function clear(): void {
  run += 1
  // Written into the same object, so refs already handed out by toRefs stay linked to it.
  Object.assign(task, idle())
}

forgetOnUserChange(clear)

/**
 * Equal keys mean the same wish. Pictures are told apart by name, size and time, as in a.png:1:1,
 * and not by content; a template's pronoun plays no part.
 */
function wishDedupeKey(request: WishStartRequest): string {
  if (request.mode === 'template') return `template\n${request.sourceTemplateId}`
  const files = request.images.map(({ file }) => `${file.name}:${file.size}:${file.lastModified}`)
  return `sentence\n${request.wishText}\n${files.join('|')}`
}

const failure = (message: string, code = '') => Object.assign(new Error(message), { code })

async function untilVisible(): Promise<void> {
  if (isPageVisible()) return
  await new Promise<void>((resolve) => {
    const stop = onPageVisibilityChange((visible) => {
      if (!visible) return
      stop()
      resolve()
    })
  })
}

/** Nothing is asked while nobody looks; whoever comes back doesn't wait. */
async function visibleDelay(delay: number): Promise<void> {
  // A page hidden from the start sets no timer, so the next question follows as soon as it is
  // seen. If it is hidden during the delay, the timer runs out and untilVisible holds the question
  // back.
  if (isPageVisible()) await new Promise((resolve) => setTimeout(resolve, delay))
  await untilVisible()
}

async function submitWish(payload: WishPayload, key: string) {
  const { draftId, deduped } = await useTuijian().actions.createWishCharacterDraft(payload, wishIdFor(key))
  if (!draftId) throw failure(NO_DRAFT)
  return { draftId, deduped }
}

async function imageKeysOf(request: WishStartRequest): Promise<string[]> {
  return request.mode === 'sentence' ? uploadWishImages(request.images.slice(0, WISH_IMAGES_MAX)) : []
}

function payloadOf(request: WishStartRequest, imageObjectKeys: string[]): WishPayload {
  if (request.mode === 'template') return { mode: 'template', sourceTemplateId: request.sourceTemplateId }
  return { mode: 'sentence', wishText: request.wishText, imageObjectKeys }
}

/** Hands an answer on as long as the wish is still the one that counts. */
type Still = <Answer>(answer: Promise<Answer>) => Promise<Answer>

/** Null when no answer came: the wish goes on all the same, and the next question may be answered. */
async function askForDraft(draftId: string): Promise<WishDraft | null> {
  try {
    return await fetchWishDraft(draftId)
  } catch (error) {
    // A refusal is an answer and ends the wish; other failures say nothing about the draft.
    if (callOutcome(error) === 'refused') throw error
    return null
  }
}

/**
 * Takes a wish to the server. One that the server knows already may have come true there; one that failed, or that
 * somebody was made of, is made anew.
 */
async function submitOnce(payload: WishPayload, key: string, still: Still): Promise<string | WishDraft> {
  const { draftId, deduped } = await still(submitWish(payload, key))
  // A wish new to the server has nothing to look up, so polling can begin.
  if (!deduped) return draftId
  const known = await still(askForDraft(draftId))
  // When the question gets no answer, known is null and the wish isn't over: its draft id is
  // polled like a new one.
  const isOver = known?.status === 'failed' || Boolean(known?.characterId)
  if (!isOver) return known?.status === 'generated' ? known : draftId
  // Must come before the second submission, which would otherwise carry the old id and be matched
  // to the same finished draft. The second answer's deduped isn't looked at, so this happens once
  // per run.
  forgetWishId(key)
  return (await still(submitWish(payload, key))).draftId
}

async function waitForDraft(draftId: string, still: Still): Promise<WishDraft> {
  for (let attempt = 0; ; attempt += 1) {
    const draft = await still(askForDraft(draftId))
    if (draft?.status === 'generated') return draft
    if (draft?.status === 'failed') throw failure(draft.errorMessage || FAILED, FAILED_DRAFT)
    // Checked after asking, so a draft that was finished while the page was hidden for long is
    // still taken. The time counts from the start of the task, uploads included.
    if (Date.now() - task.startedAt >= WISH_GENERATION_TIMEOUT_MS) {
      // Without a code, follow keeps the wish id, and starting the same wish again submits it
      // under that id.
      throw failure('生成超时，可到许愿记录查看结果')
    }
    await still(visibleDelay(WISH_DRAFT_POLL_DELAYS_MS[attempt] ?? LAST_DELAY_MS))
  }
}

async function generate(
  request: WishStartRequest,
  key: string,
  isCurrent: () => boolean,
): Promise<WishDraft> {
  const still: Still = async (answer) => {
    const given = await answer
    if (isCurrent()) return given
    throw failure(SUPERSEDED)
  }
  const imageKeys = await imageKeysOf(request)
  // Not done through still, which would throw without deleting the pictures that have just been
  // uploaded.
  if (!isCurrent()) {
    void deleteWishImages(imageKeys)
    throw failure(SUPERSEDED)
  }
  task.phase = 'submitting'
  const submitted = await submitOnce(payloadOf(request, imageKeys), key, still).catch((error: unknown) => {
    // Other failures leave the pictures in place: after a lost answer the server may hold a wish
    // that refers to them.
    if (codeOf(error) === 'wish_pending_limit') void deleteWishImages(imageKeys)
    throw error
  })
  // A draft instead of an id means it is already generated, so there is nothing to wait for.
  if (typeof submitted !== 'string') return submitted
  task.phase = 'polling'
  return waitForDraft(submitted, still)
}

const codeOf = (error: unknown): string => {
  // Object() turns null or undefined into an empty object, so any thrown value can be read.
  const { code } = Object(error) as { code?: unknown }
  return typeof code === 'string' ? code : ''
}

/**
 * An open page shows the failed phase itself. A minimized task is cleared one timer turn later,
 * after both conditions are read again, since restore may have brought it back by then.
 */
function fail(error: string, errorCode: string): void {
  Object.assign(task, { phase: 'failed', error, errorCode })
  if (!task.minimized) return
  // Whoever clears the task or wishes anew right now comes first.
  setTimeout(() => {
    if (task.phase !== 'failed' || !task.minimized) return
    // A draft that failed is seen among the records.
    if (task.errorCode !== FAILED_DRAFT) showCwGlobalToast(task.error || FAILED)
    clear()
  })
}

async function follow(request: WishStartRequest, isCurrent: () => boolean): Promise<void> {
  const key = wishDedupeKey(request)
  try {
    const draft = await generate(request, key, isCurrent)
    // The wish has its outcome, so the same request counts as another wish from here on.
    forgetWishId(key)
    if (task.minimized) clear()
    else Object.assign(task, { draft, phase: 'ready' })
  } catch (error) {
    // The task may already belong to a newer wish, whose state must not be overwritten.
    if (!isCurrent()) return
    const code = codeOf(error)
    // A failed draft can't come true any more, so trying again needs a new id. Other errors keep
    // it.
    if (code === FAILED_DRAFT) forgetWishId(key)
    fail(errorSentence(error, FAILED), code)
  }
}

/** The one wish that is under way, whichever page is open. */
export function useWishGenerationTask() {
  return {
    ...toRefs(readonly(task)),
    ready: isReady,
    clear,
    /** An earlier wish goes on on the server and is found among the records. */
    start(request: WishStartRequest): void {
      // Clearing raises run first, say from 4 to 5; own is then 5, and an earlier wish that
      // compares with 4 is out of date.
      clear()
      const own = run
      const { mode } = request
      Object.assign(task, {
        active: true,
        phase: 'preparing',
        startedAt: Date.now(),
        source: mode === 'template' ? 'template' : 'wish',
        pronoun: (mode === 'template' && request.pronoun) || 'Ta',
      })
      hasWished.value = true
      void follow(request, () => run === own)
    },
    minimize(): void {
      if (task.active) task.minimized = true
    },
    restore(): void {
      if (task.active) task.minimized = false
    },
    // Needs a finished draft, whereas requestRecords works for any active task. Each sets its own
    // flag and lowers the other's, so the two requests don't stand together.
    requestConfirm(): void {
      if (!isReady.value) return
      Object.assign(task, { minimized: true, recordsRequested: false, openConfirmRequested: true })
    },
    requestRecords(): void {
      if (!task.active) return
      Object.assign(task, { minimized: true, openConfirmRequested: false, recordsRequested: true })
    },
    // Lowers the flag and leaves the task itself active.
    consumeRecords(): void {
      task.recordsRequested = false
    },
  }
}

import { onScopeDispose, ref, type Ref } from 'vue'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { applyBondModeRelationship, stripBondModeField } from '@/characters/life/data/bond-mode'
import { errorSentence } from '@/core/error-sentence'
import { isSensitiveSaveError } from '@/core/guard/save-guards'
import { useTuijian } from '@/core/root/use-tuijian'
import { stateOf } from '@/core/session/forgetting'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import { dismissKeyboardIn } from '@/ui/input/use-keyboard-dismiss-on-tap'
import { useWaits } from '../stages/use-waits'
import { aiCreateSession, type AiCreateDraft } from './ai-create-draft'
import { fetchAiCharacterDraft, type AiCharacterDraft } from './ai-wizard-api'
import { pollDelay } from './generation-progress'

const FAILED = '生成失败，请重试'
/** So many questions in a row may stay without an answer. */
const MOST_MISSES = 3
/** Long enough to see that somebody is there. */
const DONE_MS = 700

/** What was asked for last. Until its outcome is known, the same answers ask for the same somebody. */
const request = stateOf<{ answers: string; id: string } | null>('user', () => null)

/** Lets the server write somebody from the answers, and waits for them. */
export function useAiGeneration(draft: AiCreateDraft, message: Ref<string>, onBlocked: () => void) {
  const isGenerating = ref(false)
  const isComplete = ref(false)
  /** Milliseconds since 1970. */
  const startedAt = ref(0)
  let run = 0
  onScopeDispose(() => (run += 1))
  const { wait } = useWaits()

  function begin(): () => boolean {
    const own = (run += 1)
    isGenerating.value = true
    isComplete.value = false
    startedAt.value = Date.now()
    message.value = ''
    return () => own === run
  }

  /** Whether it is settled what became of the draft. */
  function settle({ id, status, displayName, structuredProfile }: AiCharacterDraft): boolean {
    if (status === 'processing') return false
    const isThere = status === 'generated'
    request.value = null
    draft.draftId = id
    draft.draftDisplayName = isThere ? clampDisplayName(displayName) : ''
    draft.draftStructuredProfile = isThere
      ? applyBondModeRelationship(structuredProfile, draft.cultivationType)
      : {}
    draft.mode = isThere ? 'preview' : 'failed'
    return true
  }

  /** A question that gets lost on its way doesn't end what goes on at the server. */
  async function ask(draftId: string, isCurrent: () => boolean): Promise<AiCharacterDraft | null> {
    for (let misses = 1; ; misses += 1) {
      try {
        return await fetchAiCharacterDraft(draftId)
      } catch (error) {
        if (callOutcome(error) === 'refused' || misses >= MOST_MISSES) throw error
        await wait(pollDelay(0))
        if (!isCurrent()) return null
      }
    }
  }

  async function follow(draftId: string, isCurrent: () => boolean): Promise<void> {
    let id = draftId
    while (isCurrent()) {
      const found = await ask(id, isCurrent)
      if (!found || !isCurrent()) return
      if (found.status === 'generated') {
        isComplete.value = true
        await wait(DONE_MS)
        if (!isCurrent()) return
      }
      if (settle(found)) return
      id = found.id
      await wait(pollDelay(Date.now() - startedAt.value))
    }
  }

  function eventIdFor(answers: string, isFresh: boolean): string {
    if (isFresh || request.value?.answers !== answers) request.value = { answers, id: newClientId() }
    return request.value!.id
  }

  /** `isFresh` asks for somebody else from the same answers. */
  async function generate(isFresh = false): Promise<void> {
    if (isGenerating.value) return
    dismissKeyboardIn()
    const isCurrent = begin()
    const answers = stripBondModeField({ ...draft.answers })
    try {
      const eventId = eventIdFor(JSON.stringify(answers), isFresh)
      const { draftId } = await useTuijian().actions.createAiCharacterDraft(answers, eventId)
      if (!draftId) throw new Error('草稿创建失败：未返回 draftId')
      // Also when the page has gone meanwhile: it finds the draft when it comes back.
      aiCreateSession.save({ draftId, mode: 'wizard' })
      if (!isCurrent()) return
      draft.draftId = draftId
      draft.mode = 'wizard'
      await follow(draftId, isCurrent)
    } catch (error) {
      if (!isCurrent()) return
      // Refused, nothing has changed: whoever was there before still is.
      const isRefused = callOutcome(error) === 'refused'
      if (isRefused) request.value = null
      if (!isRefused || draft.mode !== 'preview') draft.mode = 'wizard'
      if (isSensitiveSaveError(error)) onBlocked()
      else message.value = errorSentence(error, FAILED)
    } finally {
      if (isCurrent()) isGenerating.value = false
    }
  }

  /** Goes on with a draft that was asked for before the page was opened. */
  async function resume(draftId: string): Promise<void> {
    const isCurrent = begin()
    try {
      const found = await ask(draftId, isCurrent)
      if (found && isCurrent() && !settle(found)) await follow(found.id, isCurrent)
    } catch (error) {
      if (!isCurrent()) return
      if (callOutcome(error) === 'refused') draft.draftId = null
      message.value = errorSentence(error, FAILED)
    } finally {
      if (isCurrent()) isGenerating.value = false
    }
  }

  return { isGenerating, isComplete, startedAt, generate, resume }
}

/*
 * Holds up a save until the user has settled two questions, in a fixed order: first the pronoun,
 * then blocked words. A run starts in `runStagePreflight`, waits in at most one open panel at a
 * time, and finishes through `end`, which closes the panels and settles the promise. `run` marks
 * the current run; code that resumes after an await compares itself with it, since the run may
 * have been cancelled meanwhile. The draft belongs to the host and is read anew for each check.
 * The settled text and the identity name outlive a run, so that later saves don't repeat the
 * question or the loading.
 */
import { computed, ref, shallowRef } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import {
  affectedLabels,
  findPreflightIssues,
  passesFilter,
  preflightStagesFor,
  type CharacterSubmission,
  type PreflightIssue,
  type StageFilter,
} from '@/characters/data/preflight-issues'
import { sanitizeCharacterProfileText } from '@/core/guard/sanitizers'
import { extractCheckableRoleSummary, mergeCheckableRoleSummary } from '@/creator/data/role-summary-parts'
import { textOf } from '@/platform/read-values'

export interface ProfilePlace {
  stageIndex: number
  fieldKey: string
}

/** Whether a save may go on; if not, where the user has to go back to, unless they gave it up. */
export type PreflightResult =
  | { ok: true }
  | { ok: false; cancelled: true; stageIndex: null; fieldKey: null }
  | ({ ok: false; cancelled: false } & ProfilePlace)

export interface PreflightHost {
  /** Null while there is nothing to save, for example no template. */
  buildSubmission: () => CharacterSubmission | null
  getFields: () => readonly EditorTemplateField[]
  getDraft: () => { displayName: string; profile: StructuredProfile }
  applyDraft: (displayName: string, profile: StructuredProfile) => void
  applyRoleSummary: (text: string) => void
  /** Of the persona as whom the user acts. */
  loadIdentityName: () => Promise<string>
  /** The first field that still has to be filled in. */
  findMissing: () => ProfilePlace | null
}

/**
 * One check from start to result. The object itself serves as its identity in comparisons with
 * `run`.
 */
interface Run {
  stages: StageFilter
  result: Promise<PreflightResult>
  settle: (result: PreflightResult) => void
}

const CANCELLED = { ok: false, cancelled: true, stageIndex: null, fieldKey: null } as const
const STILL_BLOCKED = '还有无法自动清理的内容，请返回修改'

/** Settles two things with the user before a character is saved: who "我" is, and words that can't be kept. */
export function useRoleSettingPreflight(host: PreflightHost) {
  const pronounOpen = ref(false)
  const pronounResolving = ref(false)
  const pronounSource = ref('')
  const pronounIdentityName = ref('')
  const sensitiveOpen = ref(false)
  const sensitiveHint = ref('')
  const currentIssues = shallowRef<PreflightIssue[]>([])

  let run: Run | null = null
  /** What the user has kept or agreed to; it isn't asked about again. */
  let settledText = ''

  function end(result: PreflightResult): void {
    // `run` is cleared before the promise settles, so whoever reacts to the result can start a new
    // run. Called without a run, this only closes the panels.
    const ended = run
    run = null
    pronounOpen.value = pronounResolving.value = sensitiveOpen.value = false
    ended?.settle(result)
  }
  const cancel = () => end(CANCELLED)
  const summaryOf = (submission: CharacterSubmission | null) =>
    textOf(submission?.structuredProfile.role_summary)

  function runStagePreflight(
    stage: number,
    stages: StageFilter = preflightStagesFor(stage),
  ): Promise<PreflightResult> {
    // One run at a time: a second caller shares the result, and its own stages are ignored.
    if (run) return run.result
    // Only an empty filter means there is nothing to check; a filter that is null or undefined
    // goes on.
    if (stages?.length === 0) return Promise.resolve({ ok: true })
    // A promise calls its executor at once, so the real `settle` is in place before `mine` is
    // built.
    let settle: Run['settle'] = () => undefined
    const result = new Promise<PreflightResult>((resolve) => (settle = resolve))
    const mine: Run = { stages, result, settle }
    run = mine
    begin(mine).catch((error: unknown) => {
      console.warn('[characters] the check before saving failed', error)
      // Without this a failure would leave the caller waiting forever. The comparison keeps an old
      // run's late failure from cancelling a newer run.
      if (run === mine) cancel()
    })
    return result
  }

  async function begin(mine: Run): Promise<void> {
    const submission = host.buildSubmission()
    // Nothing to save ends as cancelled, not as passed.
    if (!submission) return cancel()
    currentIssues.value = findPreflightIssues(submission, host.getFields(), mine.stages)
    const examined = extractCheckableRoleSummary(summaryOf(submission))
    const isAsked = currentIssues.value.some(({ kind }) => kind === 'pronoun')
    // The question is skipped when the checkable part equals, apart from outer spaces, what the
    // user settled earlier. Any other edit of that part brings it back.
    if (!isAsked || examined.trim() === settledText.trim()) return checkWords(mine)
    pronounSource.value = examined
    if (!pronounIdentityName.value) await loadIdentityName(mine)
    // The name may have taken a while; a run cancelled in the meantime must not open its panel.
    if (run === mine) pronounOpen.value = true
  }

  async function loadIdentityName(mine: Run): Promise<void> {
    pronounResolving.value = true
    const name = await host.loadIdentityName().catch((error: unknown) => {
      console.warn('[characters] the persona has no name yet', error) // the panel says so
      return ''
    })
    // Remembered even if the run has ended. A blank name isn't, so the next question tries to load
    // it again.
    if (name.trim()) pronounIdentityName.value = name
    // After a cancel, a newer run may be loading, and the flag then belongs to that one.
    if (run === mine) pronounResolving.value = false
  }

  function settlePronouns(text: string): void {
    // An answer counts only while the panel is open, so a second click can't start the word check
    // twice.
    if (!run || !pronounOpen.value) return
    settledText = text
    pronounOpen.value = false
    checkWords(run)
  }

  function onPronounReplace(text: string): void {
    if (!pronounOpen.value) return
    // The panel shows only the checkable part. The answer is merged into the full summary, or the
    // other parts would be lost.
    host.applyRoleSummary(mergeCheckableRoleSummary(summaryOf(host.buildSubmission()), text))
    settlePronouns(text)
  }

  function findBlocked(mine: Run): PreflightIssue[] | null {
    // Built again because replacing the pronoun or cleaning may have changed the draft since the
    // last look.
    const submission = host.buildSubmission()
    if (!submission) return null
    const issues = findPreflightIssues(submission, host.getFields(), mine.stages)
    // The narrowed list also feeds the labels and the place to return to, so a pronoun issue can't
    // appear in either.
    currentIssues.value = issues.filter(({ kind }) => kind === 'sensitive')
    return currentIssues.value
  }

  function checkWords(mine: Run): void {
    const blocked = findBlocked(mine)
    if (!blocked) return cancel()
    if (!blocked.length) return end({ ok: true })
    // Removes the hint that an earlier run may have left behind.
    sensitiveHint.value = ''
    sensitiveOpen.value = true
  }

  function returnFromSensitive(): void {
    // The first issue in the finder's order decides where the user lands, even if several parts
    // are affected.
    const [first] = currentIssues.value
    if (!first) return cancel()
    const { stageIndex, fieldKey } = first
    end({ ok: false, cancelled: false, stageIndex, fieldKey })
  }

  function clearSensitive(): void {
    if (!run || !sensitiveOpen.value) return
    const { displayName, profile } = host.getDraft()
    const cleaned = sanitizeCharacterProfileText({ displayName, structuredProfile: profile })
    host.applyDraft(cleaned.displayName, cleaned.structuredProfile)
    // Cleaning may have altered the text the user already settled, so the new wording takes its
    // place and isn't asked about again. If nothing was settled, it stays that way, or the
    // question would be skipped without an answer.
    if (settledText) {
      settledText = extractCheckableRoleSummary(textOf(cleaned.structuredProfile.role_summary))
    }
    const blocked = findBlocked(run)
    // Whether nothing can be submitted any more or words remain, the run goes on and the panel
    // stays open with a hint.
    if (!blocked) sensitiveHint.value = '清理后仍有内容需要调整，请返回修改'
    else if (blocked.length) {
      sensitiveHint.value = cleaned.stillBlocked ? STILL_BLOCKED : '清理后仍有内容需要调整，请再检查一次'
    } else {
      const missing = host.findMissing()
      // Cleaning can empty a required field. That stops the run only within its own stages: a name
      // emptied in stage 0 sends the user back if stage 0 is being checked, and is otherwise left
      // to a later check.
      const isHere = missing && passesFilter(run.stages, missing.stageIndex)
      end(isHere ? { ok: false, cancelled: false, ...missing } : { ok: true })
    }
  }

  return {
    pronounOpen,
    pronounResolving,
    pronounSource,
    pronounIdentityName,
    pronounLeadText: computed(() => {
      const name = pronounIdentityName.value.trim()
      return name
        ? `是否把句中的“我”替换成当前身份名“${name}”？这样 Ta 会更容易分清说话的人。`
        : '设定里出现了「我」。当前没有可用身份名，可以保留原文，或返回补充身份后再替换。'
    }),
    sensitiveOpen,
    sensitiveHint,
    sensitiveAffectedLabels: computed(() => affectedLabels(currentIssues.value)),
    currentIssues,
    runStagePreflight,
    onPronounReplace,
    // Keeping settles the text exactly as it was shown. Dismissing cancels the run and settles
    // nothing, so the next save asks again.
    onPronounKeep: () => settlePronouns(pronounSource.value),
    onPronounDismiss: cancel,
    returnFromSensitive,
    clearSensitive,
    cancel,
  }
}

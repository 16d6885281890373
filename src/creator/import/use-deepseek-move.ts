/*
 * Drives the pages on which a character and its chats are moved. A claimed code gives a pair id,
 * and from then on the status is fetched again every two seconds while a chat is being imported
 * and the chats page is shown. A faster ticker moves the progress bars between two answers. User
 * actions go through one busy guard, whereas status requests run beside it. When the scope ends,
 * both timers stop.
 */
import { computed, onScopeDispose, ref } from 'vue'
import {
  claimMove,
  fetchMoveStatus,
  importFailureText,
  saveMovedName,
  startSessionImport,
  type ImportSession,
  type MoveStatus,
} from './deepseek-move-api'

export type MoveStep = 'guide' | 'code' | 'chats' | 'profile' | 'home'

const CODE_LENGTH = 12
const STATUS_MS = 2000
const TICK_MS = 400
const TICK = 0.02
/** Only what is done is shown as whole. */
const MOST_SHOWN = 0.92

export const isUnderWay = ({ status }: ImportSession): boolean => status === 'queued' || status === 'running'

/** A character's move with its chats: pairing with the upload, importing chat by chat, naming. */
export function useDeepseekMove() {
  const step = ref<MoveStep>('guide')
  const digits = ref('')
  const sessions = ref<ImportSession[]>([])
  const progress = ref<Record<string, number>>({})
  const name = ref('')
  const busy = ref(false)
  const errorText = ref('')
  // Tells a failed status request from a failed action, so that the next good answer clears only
  // the former.
  let isStatusError = false
  let isNameEdited = false
  let pairId = ''
  let conversationLocalId = ''
  const pairedDigits = ref('')
  let statusTimer: ReturnType<typeof setTimeout> | undefined
  let ticker: ReturnType<typeof setInterval> | undefined
  // Clearing the timers doesn't stop a request on its way; this flag keeps its end from starting
  // them again.
  let isGone = false

  function showError(text: string, isOfStatus = false): void {
    errorText.value = text
    isStatusError = isOfStatus
  }
  const clearError = () => showError('')

  function showProgress(): void {
    for (const session of sessions.value) {
      const { id, status, writtenCount, totalCount } = session
      const before = progress.value[id] ?? 0
      // Without a total the ratio is 0, which avoids a division by zero.
      const ratio = totalCount ? writtenCount / totalCount : 0
      if (status === 'done') progress.value[id] = 1
      else if (isUnderWay(session))
        progress.value[id] = Math.max(Math.min(MOST_SHOWN, before + TICK), Math.min(MOST_SHOWN, ratio))
    }
  }

  function stopTicker(): void {
    clearInterval(ticker)
    ticker = undefined
  }

  function startTicker(): void {
    ticker ??= setInterval(() => {
      showProgress()
      if (!sessions.value.some(isUnderWay)) stopTicker()
    }, TICK_MS)
  }

  /** Looks again as long as something moves on the page. */
  function follow(): void {
    if (isGone || step.value !== 'chats' || !sessions.value.some(isUnderWay)) return
    startTicker()
    statusTimer ??= setTimeout(() => {
      // Must be emptied before refresh, which ends in follow: with the old handle still there, ??=
      // would set no further timer.
      statusTimer = undefined
      void refresh()
    }, STATUS_MS)
  }

  function stopFollowing(): void {
    clearTimeout(statusTimer)
    statusTimer = undefined
    stopTicker()
  }
  onScopeDispose(() => {
    isGone = true
    stopFollowing()
  })

  function take(status: MoveStatus): void {
    sessions.value = status.sessions
    // An answer without a conversation keeps the one already known.
    conversationLocalId = status.conversationLocalId || conversationLocalId
    if (status.characterName && !isNameEdited) name.value = status.characterName
  }

  /** False when it failed. */
  async function refresh(): Promise<boolean> {
    const asked = pairId
    if (!asked) return true
    let isFresh = true
    try {
      const status = await fetchMoveStatus(asked)
      // Another code may have been paired during the wait; the old answer is then dropped, which
      // doesn't count as a failure.
      if (asked !== pairId) return true
      take(status)
      if (isStatusError) clearError()
      showProgress()
    } catch {
      isFresh = false
      if (step.value === 'chats') showError('没有完成，请重试', true)
    }
    // Runs after a failure too, so one lost answer doesn't end the polling.
    follow()
    return isFresh
  }

  async function act(work: () => Promise<unknown>, failureText: string): Promise<void> {
    if (busy.value) return
    busy.value = true
    clearError()
    try {
      await work()
    } catch (error) {
      showError(importFailureText(error, failureText))
    } finally {
      busy.value = false
    }
  }

  async function showChats(): Promise<void> {
    step.value = 'chats'
    startTicker()
    await refresh()
  }

  const isPaired = computed(() => pairedDigits.value !== '' && pairedDigits.value === digits.value)

  async function pair(): Promise<void> {
    // busy is checked here as well, because the shortcut for a paired code doesn't pass through
    // act.
    if (digits.value.length < CODE_LENGTH || busy.value) return
    // Coming back with the same digits reopens the chats without claiming the code a second time.
    if (isPaired.value) {
      clearError()
      return showChats()
    }
    await act(async () => {
      const claimed = digits.value
      const status = await claimMove(claimed)
      // Reached only once the claim has succeeded, so a refused code leaves the earlier pairing as
      // it was. The old conversation, progress and unedited name are cleared before take, which
      // would otherwise hold on to them.
      pairId = status.pairId
      pairedDigits.value = claimed
      conversationLocalId = ''
      progress.value = {}
      if (!isNameEdited) name.value = ''
      take(status)
      await showChats()
    }, '配对失败')
  }

  async function importSession({ id }: ImportSession): Promise<void> {
    if (!pairId) return
    await act(async () => {
      await startSessionImport(pairId, id)
      // The import has started even if this look at its status failed. Unless its status is a
      // known one, the session is marked as queued here, so that follow finds something under way
      // and keeps asking.
      if (await refresh()) return
      const session = sessions.value.find((each) => each.id === id)
      if (session && !['done', 'failed', 'queued', 'running'].includes(session.status))
        session.status = 'queued'
      showProgress()
      follow()
    }, '导入没有完成')
  }

  async function saveName(): Promise<void> {
    const wanted = name.value.trim()
    if (!wanted) return
    await act(async () => {
      name.value = await saveMovedName(pairId, wanted)
      // Set by hand, because this writes to the inner ref and not through the setter below.
      // Without it a later status could overwrite the saved name.
      isNameEdited = true
      step.value = 'home'
    }, '没有保存')
  }

  /** False on the first page. */
  function back(): boolean {
    clearError()
    if (step.value === 'guide') return false
    if (step.value === 'home') step.value = 'profile'
    else if (step.value === 'profile') void showChats()
    else if (step.value === 'chats') {
      // The pairing itself stays, so only the timers end here. Going back from the profile starts
      // them again through showChats.
      stopFollowing()
      step.value = 'code'
    } else step.value = 'guide'
    return true
  }

  return {
    step,
    sessions,
    progress,
    busy,
    errorText,
    isPaired,
    isCodeWhole: computed(() => digits.value.length === CODE_LENGTH),
    /** In groups of four. */
    code: computed({
      // The lookahead puts a space only where another digit follows: 123456 shows as 1234 56, and
      // 1234 gets no trailing space.
      get: () => digits.value.replace(/\d{4}(?=\d)/g, '$& '),
      set(typed: string) {
        digits.value = typed.replace(/\D/g, '').slice(0, CODE_LENGTH)
        clearError()
      },
    }),
    name: computed({
      get: () => name.value,
      set(typed: string) {
        name.value = typed
        isNameEdited = true
      },
    }),
    pair,
    importSession,
    saveName,
    back,
    /** The chat to open; '' when there is none, which the page then says. */
    openableChat(): string {
      if (!conversationLocalId) showError('暂时无法打开聊天')
      return conversationLocalId
    },
  }
}

/*
 * Runs one order conversation: it loads and polls the thread, marks it read, and sends, edits and
 * deletes messages. What the user does is kept in `locals`, `edits` and `deletedIds`, which `rows`
 * lays over the stored thread, so changes show before a reload brings them. A successful `load`
 * leads to `reconcile`, which settles uncertain sends against the loaded messages. Timers and
 * answers outlive the calls that started them, so `isOpen` and the turn counters decide whether a
 * late one may still act.
 */
import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { useSensitiveInputNotice } from '@/account/data/use-sensitive-input-notice'
import { draftOf, saveDraft, useDraft } from '@/core/drafts'
import { isPageVisible, onPageVisibilityChange } from '@/core/gateway/page-visibility'
import { SEND_BLOCKED_MESSAGE } from '@/core/guard/save-guards'
import { useEngagement } from '@/core/root/engagement'
import { useTarvo } from '@/core/root/use-tarvo'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useDialog } from '@/ui/dialog/use-dialog'
import { tarvoThreadKey, type TarvoThreadRole } from '../data/tarvo-keys'
import type { TarvoThreadMessage } from '../data/tarvo-records'
import {
  reconcileLocalThreadMessages,
  threadRows,
  type LocalEdit,
  type LocalThreadMessage,
} from './local-messages'
import { isComposerClosed, isTransient, tarvoThreadErrorText } from './thread-errors'

const QUICK_MS = 3000
const SLOW_MS = 8000
const QUICK_FOR_MS = 60_000
/**
 * The longest delay `setTimeout` takes, a signed 32-bit number of milliseconds or nearly 25 days.
 * A longer one would fire almost at once.
 */
const LONGEST_WAIT_MS = 2_147_483_647

/** The conversation of an order with its merchant or rider; `onChanged` brings its end into view. */
export function useThread(orderId: string, role: TarvoThreadRole, onChanged: (isOwnSend: boolean) => void) {
  const { state, actions } = useTarvo()
  const { alert } = useDialog()
  const { checkOrNotice } = useSensitiveInputNotice()
  const { getBadgeValue } = useEngagement()
  const isTopPage = useIsTopPage()
  const place = { orderId, role }
  const draftPlace = `tarvo:${orderId}:${role}`

  const thread = computed(() => state.value.threadByKey[tarvoThreadKey(orderId, role)])
  const locals = ref<LocalThreadMessage[]>([])
  const edits = ref<Record<string, LocalEdit>>({})
  const deletedIds = ref(new Set<string>())
  const draft = ref('')
  const editingId = ref('')
  const isBusy = ref(false)
  const hasClosed = ref(false)
  const error = ref('')
  // What is being changed isn't a draft.
  useDraft(draft, () => (editingId.value ? '' : draftPlace))

  const rows = computed(() =>
    threadRows(thread.value?.messages ?? [], locals.value, edits.value, deletedIds.value),
  )
  const isLocked = computed(() => hasClosed.value || thread.value?.closed === true)

  let isOpen = true
  let loadTurn = 0
  let pollTurn = 0
  let count = 0
  let lastSendMs = 0
  // The last message reported as read, so that repeated loads don't report it again.
  let readId = ''
  // The `clientEventId` of the send whose failure was already announced, which keeps one send from
  // raising the same alert twice.
  let announcedId = ''
  // A send that was taken back. Sending the same text again reuses its `clientEventId`; any other
  // text gets a new one.
  let keptSend: Pick<LocalThreadMessage, 'clientEventId' | 'body'> | null = null
  let pollTimer: ReturnType<typeof setTimeout> | undefined
  let readTimer: ReturnType<typeof setTimeout> | undefined
  let closeTimer: ReturnType<typeof setTimeout> | undefined

  const isSeen = () => isTopPage.value && isPageVisible()
  const tell = (failure: unknown) => void alert(tarvoThreadErrorText(failure))
  /** A text that didn't get through stands before what was written since. */
  function giveBack(body: string): void {
    const joined = (rest: string) => [body, rest].filter(Boolean).join(' ')
    // While a message is being edited the field holds its text, so the returned one goes to the
    // stored draft instead. With "b" waiting there, a returned "a" makes "a b".
    if (editingId.value) saveDraft(draftPlace, joined(draftOf(draftPlace)))
    else draft.value = joined(draft.value)
  }
  // Empties the field only during an edit; an ordinary draft survives the call.
  function leaveEditing(): void {
    if (editingId.value) draft.value = ''
    editingId.value = ''
  }

  function reconcile(): void {
    const { kept, takenBack, hasConfirmed } = reconcileLocalThreadMessages(
      locals.value,
      thread.value?.messages ?? [],
    )
    locals.value = kept
    if (takenBack) {
      const { clientEventId, body, failText } = takenBack
      // Must be kept before the user can send again, since `sendNew` looks here for the id to
      // reuse.
      keptSend = { clientEventId, body }
      giveBack(body)
      if (failText && announcedId !== clientEventId) {
        announcedId = clientEventId
        void alert(failText)
      }
    } else if (hasConfirmed) {
      keptSend = null
      announcedId = ''
    }
  }

  async function load(): Promise<void> {
    // Of overlapping loads only the last one reconciles. An overtaken one still resolves, and a
    // failed one rejects, which `open` and `hasHappened` rely on.
    const turn = ++loadTurn
    await actions.loadThread(orderId, role)
    if (!isOpen || turn !== loadTurn) return
    reconcile()
    onChanged(false)
    void markRead()
  }
  const loadQuietly = () => load().catch(() => undefined)

  async function open(): Promise<void> {
    error.value = ''
    try {
      await load()
      if (rows.value.at(-1)?.mine) waitForReply()
    } catch (failure) {
      if (!isOpen) return
      // With rows on screen a failure is only an alert; `error` is set when there is nothing to
      // show.
      if (rows.value.length) tell(failure)
      else error.value = tarvoThreadErrorText(failure)
    }
  }

  // Polls for as long as the last row is the user's own, and stops when somebody else's message
  // ends the thread. Each call replaces the poll before it.
  function waitForReply(): void {
    clearTimeout(readTimer)
    readTimer = undefined
    clearTimeout(pollTimer)
    // Clearing the timer can't stop a poll whose load is already running; the new turn keeps that
    // one from scheduling another.
    const turn = ++pollTurn
    if (!isOpen || !rows.value.at(-1)?.mine) return
    // 3 seconds in the first minute after a send, 8 after that. Without a send since opening,
    // `lastSendMs` is 0 and the slow pace applies.
    const pause = Date.now() - lastSendMs < QUICK_FOR_MS ? QUICK_MS : SLOW_MS
    pollTimer = setTimeout(async () => {
      await loadQuietly()
      if (turn === pollTurn) waitForReply()
    }, pause)
  }

  /** Only what somebody had before their eyes. */
  async function markRead(): Promise<void> {
    if (!isSeen()) return
    // Passes over own messages at the end that have no server id yet.
    const messageId = rows.value.findLast(({ serverId }) => serverId)?.serverId
    if (!messageId || messageId === readId) return
    const before = readId
    // Set before the call, so that a load finishing meanwhile doesn't report the same message
    // twice. A failure puts the old id back, unless a newer message has taken its place.
    readId = messageId
    clearTimeout(readTimer)
    readTimer = undefined
    try {
      await actions.markThreadRead({ ...place, messageId })
    } catch {
      if (readId === messageId) readId = before
      // No retry is needed after an own last message, because polling loads the thread and marks
      // it read again.
      if (!isOpen || readTimer || rows.value.at(-1)?.mine) return
      readTimer = setTimeout(() => {
        readTimer = undefined
        void markRead()
      }, SLOW_MS)
    }
  }

  async function busily(work: () => Promise<void>): Promise<void> {
    isBusy.value = true
    try {
      await work()
    } finally {
      isBusy.value = false
    }
  }

  async function send(): Promise<void> {
    const body = draft.value.trim()
    if (isLocked.value || isBusy.value || !body) return
    if (!checkOrNotice(body)) return void alert(SEND_BLOCKED_MESSAGE)
    await busily(() => (editingId.value ? saveEdit(editingId.value, body) : sendNew(body)))
  }

  async function saveEdit(messageId: string, body: string): Promise<void> {
    try {
      await actions.editThreadMessage({ ...place, messageId, body })
      leaveEditing()
      // Shows the new text until the loaded copy has it too.
      edits.value = { ...edits.value, [messageId]: { body, editedAt: new Date().toISOString() } }
      // The local copy changes as well, since its body is what shows while the loaded thread lacks
      // the message.
      locals.value = locals.value.map((local) => (local.serverId === messageId ? { ...local, body } : local))
      await loadQuietly()
    } catch (failure) {
      // The call may have failed after the change was made. If the reloaded message has the new
      // text, the edit ends as a success.
      if (await hasHappened(failure, (message) => message?.body === body, messageId)) return leaveEditing()
      if (!isComposerClosed(failure)) return tell(failure)
      hasClosed.value = true
      leaveEditing()
    }
  }

  /** Without an answer the thread itself tells whether the message was changed. */
  async function hasHappened(
    failure: unknown,
    isDone: (message: TarvoThreadMessage | undefined) => boolean,
    messageId: string,
  ): Promise<boolean> {
    // A refused call changed nothing, so no load is needed. If the load fails the answer is false
    // as well, and the caller reports the first failure.
    if (callOutcome(failure) === 'refused') return false
    const isLoaded = await load().then(
      () => true,
      () => false,
    )
    return isLoaded && isDone(thread.value?.messages?.find(({ id }) => id === messageId))
  }

  async function sendNew(body: string): Promise<void> {
    announcedId = ''
    const local: LocalThreadMessage = {
      id: `local:${Date.now().toString(36)}-${++count}`,
      serverId: '',
      body,
      createdAt: new Date().toISOString(),
      seenIds: (thread.value?.messages ?? []).map(({ id }) => id),
      clientEventId: keptSend?.body === body ? keptSend.clientEventId : newClientId(),
      unconfirmed: false,
      failText: '',
    }
    // Cleared only after `local` has taken its id from it.
    keptSend = null
    locals.value = [...locals.value, local]
    draft.value = ''
    // Has to precede `waitForReply`, which chooses its pace by this time and needs the new message
    // as the last row.
    lastSendMs = Date.now()
    onChanged(true)
    waitForReply()

    const change = (more: Partial<LocalThreadMessage>) =>
      (locals.value = locals.value.map((each) => (each.id === local.id ? { ...each, ...more } : each)))
    const drop = () => (locals.value = locals.value.filter(({ id }) => id !== local.id))
    try {
      // Without a returned id the message stays as it is, and the next `reconcile` looks for its
      // copy by text and time.
      const serverId = await actions.sendThreadMessage({ ...place, body }, local.clientEventId)
      if (serverId) change({ serverId, unconfirmed: false })
    } catch (failure) {
      if (isComposerClosed(failure)) {
        drop()
        hasClosed.value = true
        return
      }
      // A definite failure removes the row and returns the text to the user. A transient one
      // leaves the row unconfirmed, and the loaded thread decides.
      if (!isTransient(failure)) {
        drop()
        giveBack(body)
        return tell(failure)
      }
      change({ unconfirmed: true, failText: tarvoThreadErrorText(failure) })
    }
    // Settles an unconfirmed send at once if the load succeeds; otherwise the row waits for a
    // later load.
    await loadQuietly()
  }

  async function remove(messageId: string): Promise<void> {
    if (isBusy.value) return
    await busily(async () => {
      try {
        await actions.deleteThreadMessage({ ...place, messageId })
      } catch (failure) {
        // Finding the message gone after a reload counts as deleted.
        if (!(await hasHappened(failure, (message) => !message, messageId))) return tell(failure)
      }
      // Filtering the loaded list alone wouldn't do: a local copy with this id would then count as
      // waiting and show again at the end.
      locals.value = locals.value.filter(({ serverId }) => serverId !== messageId)
      deletedIds.value = new Set([...deletedIds.value, messageId])
      if (editingId.value === messageId) leaveEditing()
      await loadQuietly()
    })
  }

  function checkClosing(): void {
    clearTimeout(closeTimer)
    const { closed, closesAt, closedText } = thread.value ?? {}
    // NaN without a closing text or a readable time. Every comparison with it is false, so only
    // `closed` can close the thread then.
    const closing = closedText ? Date.parse(closesAt ?? '') : NaN
    hasClosed.value = closed === true || Date.now() >= closing
    if (hasClosed.value) leaveEditing()
    else if (!Number.isNaN(closing)) {
      // A closing time beyond the limit makes the timer end early; the check then runs again and
      // waits for the rest.
      closeTimer = setTimeout(checkClosing, Math.min(closing - Date.now(), LONGEST_WAIT_MS))
    }
  }
  watch(
    () => [thread.value?.closed, thread.value?.closesAt, thread.value?.closedText].join('|'),
    checkClosing,
    {
      immediate: true,
    },
  )

  const lookAgain = () => {
    if (isSeen()) void loadQuietly()
  }
  watch(isTopPage, lookAgain)
  // Whoever writes once more isn't waited for, but shows on the app's icon.
  watch(() => getBadgeValue('shell.app.tarvo'), lookAgain)
  onUnmounted(onPageVisibilityChange(lookAgain))

  onMounted(() => {
    if (thread.value) reconcile()
    void open()
  })
  onUnmounted(() => {
    // Requests under way can't be called back. The flag and the raised turns make their late
    // answers leave the state alone and start no new timers.
    isOpen = false
    loadTurn += 1
    pollTurn += 1
    for (const timer of [pollTimer, readTimer, closeTimer]) clearTimeout(timer)
  })

  return {
    thread,
    rows,
    draft,
    editingId,
    isBusy,
    isLocked,
    error,
    open,
    send,
    remove,
    leaveEditing,
    edit(messageId: string, body: string): void {
      editingId.value = messageId
      draft.value = body
    },
  }
}

/*
 * Loads the conversation list for one persona's account and decides whether the page shows a
 * skeleton, rows or an error that fills it. Mounting, a changed account and a return to the page
 * under another account lead to open, which activates the account, puts cached rows up and then
 * asks the server through loadList. Each load holds a token from the refresh notice, and its
 * answer counts only while that token is the latest and the user and account are unchanged. A
 * watchdog turns a skeleton that lasts too long into an error.
 */
import { computed, onBeforeMount, onScopeDispose, ref, watch, type Ref } from 'vue'
import { gatewayState } from '@/core/root/connection'
import type { useWechat } from '@/core/root/use-wechat'
import type { EffectiveMask } from '@/core/session/acting-identity'
import { frameDrawn } from '@/platform/frame-drawn'
import { readConversationListCache } from '../../data/conversation-list-cache'
import { WECHAT_ERROR_CODES, WECHAT_LIST_LOADING_STUCK_MS } from '../../diagnostics/chat-entry-state'
import {
  buildWechatListDiagnostic,
  reportWechatListEmpty,
  reportWechatListLoaded,
  reportWechatLoadFailed,
} from '../../diagnostics/wechat-diagnostics'
import { useRefreshNotice } from './use-refresh-notice'

const { LIST_LOAD_FAILED, LIST_LOADING_STUCK, LIST_MASK_MISSING } = WECHAT_ERROR_CODES

export interface ListLoadingSources {
  wechat: Pick<
    ReturnType<typeof useWechat>,
    | 'state'
    | 'conversations'
    | 'loading'
    | 'activateVirtualAccount'
    | 'loadConversations'
    | 'hydrateConversationListSnapshot'
    | 'loadFriendGraph'
  >
  mask: Pick<EffectiveMask, 'characterId' | 'virtualAccountId'>
  userId: () => string
  isActive: () => boolean
  /** The server has sent the rows. */
  onRows: () => void
}

/** Loads the conversations of the persona the user acts as, and says what the page shows meanwhile. */
export function useListLoading({ wechat, mask, userId, isActive, onRows }: ListLoadingSources) {
  const account = computed(() => mask.virtualAccountId.value?.trim() ?? '')
  const hasRows = () => wechat.conversations().length > 0
  const isInitialListLoaded = ref(hasRows())
  const errorCode = ref<number | null>(null)
  const notice = useRefreshNotice(hasRows, isActive)
  let emptyReportedFor = ''
  let openedFor = ''
  let hasFailed = false

  // Covers two waits: for an account to be known and for its first rows. Once the list counts as
  // loaded, later loads run without a skeleton.
  const showsSkeleton = computed(() => !isInitialListLoaded.value && (wechat.loading() || !account.value))
  const isWaiting = computed(() => showsSkeleton.value && errorCode.value === null)
  useStuckWatchdog(isWaiting, () => {
    const code = account.value ? LIST_LOADING_STUCK : LIST_MASK_MISSING
    const reason = account.value ? 'list_loading_stuck' : 'list_mask_timeout'
    errorCode.value = code
    // Counting the list as loaded takes the skeleton away, so the error can stand in its place and
    // the watchdog stops waiting.
    isInitialListLoaded.value = true
    reportFailure({ reason, presentation: 'blocking_shown', errorCode: code })
  })

  const reportFields = () => ({
    activeMaskCharacterId: mask.characterId.value,
    virtualAccountId: account.value || null,
    conversationCount: wechat.conversations().length,
  })
  // The given fields are spread last, so they replace a diagnostic value of the same name.
  function reportFailure(fields: Record<string, unknown>): void {
    reportWechatLoadFailed({
      ...buildWechatListDiagnostic({
        ...reportFields(),
        conversationsVirtualAccountId: wechat.state.value.conversationsVirtualAccountId,
        wechatLoading: wechat.loading(),
        initialListLoaded: isInitialListLoaded.value,
        listErrorCode: errorCode.value,
      }),
      ...fields,
    })
  }

  function showAsLoaded(): void {
    errorCode.value = null
    isInitialListLoaded.value = true
  }

  /** Shows the rows of the last visit until the server answers. */
  function hydrateLocalSnapshot(): void {
    // Cached rows are only a stopgap, so rows already in memory are left alone.
    if (!userId() || !account.value || hasRows()) return
    const rows = readConversationListCache(userId(), account.value)
    if (!rows.length) return
    wechat.hydrateConversationListSnapshot(account.value, rows)
    showAsLoaded()
    notice.hasUnconfirmedRows.value = true
    reportWechatListLoaded({ reason: 'local_cache', cacheAge: 'local_snapshot', ...reportFields() })
  }

  async function loadList(reason: string, { forceBlockingError = false } = {}): Promise<void> {
    errorCode.value = null
    hasFailed = false
    // Owner and user are kept from before the request, to be compared with the current ones when
    // the answer arrives.
    const owner = account.value
    if (!owner) {
      // Without an account there is nothing to ask for: the skeleton stays until one is known or
      // the watchdog gives up, and cancel outdates a load that is still running.
      if (!hasRows()) isInitialListLoaded.value = false
      notice.cancel()
      return
    }
    const token = notice.begin()
    const startedAt = performance.now()
    const user = userId()
    const elapsedMs = () => Math.round(performance.now() - startedAt)
    let isApplied = false
    try {
      await wechat.loadConversations(owner, {
        waitForSentences: true,
        // Can come before the promise resolves, since that also waits for the sentences. From then
        // on the notice is no longer due.
        onListApplied: () => {
          isApplied = true
          notice.applied(token)
        },
      })
    } catch (error) {
      // A newer load or a cancel has taken over, so this failure must not touch what the page
      // shows now.
      if (!notice.isCurrent(token)) return
      notice.end(token)
      hasFailed = true
      // With rows on the screen a failure is reported but not shown; a first load without rows
      // fills the page with the error. A retry from that error forces it, so the user gets an
      // answer even if rows have come in meanwhile.
      const isBlocking = forceBlockingError || (!isInitialListLoaded.value && !hasRows())
      if (isBlocking) {
        errorCode.value = LIST_LOAD_FAILED
        isInitialListLoaded.value = true
      }
      const presentation = isBlocking ? 'blocking_shown' : 'suppressed_transient'
      reportFailure({ reason, presentation, elapsedMs: elapsedMs(), errorCode: LIST_LOAD_FAILED, error })
      return
    }
    if (!notice.isCurrent(token)) return
    const isSameOwner = wechat.state.value.conversationsVirtualAccountId === owner
    // The rows now held must belong to the account that was asked for; otherwise only the notice
    // ends and nothing is reported as loaded.
    if (userId() !== user || account.value !== owner || !isSameOwner) return notice.end(token)
    // Somebody else has asked for the list since; what they get isn't known here.
    if (!isApplied) return loadList(reason, { forceBlockingError })

    showAsLoaded()
    notice.end(token)
    onRows()
    reportWechatListLoaded({ reason, elapsedMs: elapsedMs(), ...reportFields() })
    // An empty list is reported once per account; a change of account clears the mark.
    if (hasRows() || emptyReportedFor === owner) return
    emptyReportedFor = owner
    reportWechatListEmpty({ reason, ...reportFields() })
  }

  function open(reason: string): void {
    openedFor = account.value
    if (account.value) {
      // The app root does this as well, but maybe only after this page has asked for the rows.
      wechat.activateVirtualAccount(account.value)
      isInitialListLoaded.value = hasRows()
      // Must come before loadList: rows put up here make that load a mere refresh, so its failure
      // doesn't block the page.
      hydrateLocalSnapshot()
    }
    void loadList(reason)
    void loadFriends()
  }

  /** Nobody sees them here, so the rows come first. */
  async function loadFriends(): Promise<void> {
    await frameDrawn()
    // The account is read after the wait, so a persona chosen meanwhile is the one asked for. A
    // failure is dropped and leaves the list as it is.
    if (account.value) await wechat.loadFriendGraph(account.value).catch(() => undefined)
  }

  onBeforeMount(() => {
    const isOwner = wechat.state.value.conversationsVirtualAccountId === account.value
    // Rows of this account that are already in memory count as loaded at once; open still
    // refreshes them.
    if (isOwner && !wechat.loading() && hasRows()) {
      showAsLoaded()
      reportWechatListLoaded({ reason: 'cached', ...reportFields() })
    }
    open('mounted')
  })
  watch(account, (now) => {
    errorCode.value = null
    emptyReportedFor = ''
    // Outdates the former account's load before a new one starts. On an inactive page the opening
    // waits until the page becomes active.
    notice.cancel()
    if (now && isActive()) open('mask_changed')
  })
  // A start without a line: what stands beside the rows comes with them.
  watch(gatewayState, (state) => {
    if (state === 'connected' && hasFailed) void loadList('reconnected')
  })
  watch(isActive, (active) => {
    if (!active) return
    // The same account needs no new load; resume only shows a notice that came due while the page
    // was inactive. An account that changed in that time is opened now.
    if (openedFor === account.value) notice.resume()
    else open('mask_changed')
  })

  return {
    account,
    errorCode,
    notice,
    showsSkeleton,
    /** From the error that fills the page. */
    retry(): void {
      // Lets the skeleton return while the list loads, and with it the watchdog.
      if (!hasRows()) isInitialListLoaded.value = false
      void loadList('retry', { forceBlockingError: true })
    },
    /** From the notice above the rows. */
    retryLatest(): void {
      notice.isRetrying.value = true
      void loadList('retry_latest')
    },
  }
}

/** Calls back when the page has been waiting for too long. */
function useStuckWatchdog(isWaiting: Ref<boolean>, onStuck: () => void): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(timer)
  watch(
    isWaiting,
    (waits) => {
      // Each change drops the former timer first, so at most one runs and a wait that has ended
      // can't call back.
      stop()
      if (waits) timer = setTimeout(onStuck, WECHAT_LIST_LOADING_STUCK_MS)
    },
    { immediate: true },
  )
  onScopeDispose(stop)
}

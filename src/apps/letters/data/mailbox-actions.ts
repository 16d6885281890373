/*
 * Loads the received and sent lists and their counts, and keeps them in step with the chosen
 * mailbox. A refresh reads both lists from the start and, on success, leaves a pager behind, from
 * which loadMoreLetters goes on. Revisions per list decide whose result may still be written: a
 * new refresh outdates the former one and any further page of that list. Refreshes and further
 * pages that are under way are shared, so repeated calls don't load twice.
 */
import type { LetterContext } from './letter-context'
import { LetterMailboxPager } from './letter-mailbox-pager'
import type { Letter, LetterBox, MailboxCategory, MailboxKey } from './letter-records'
import { NEW_MAILBOX, type LetterMailbox } from './letters-state'
import { allCurrent, createRevision, errorTextOf } from './revision'

export interface MailboxFilter {
  /** Absent for all mailboxes. */
  mailboxKey?: MailboxKey
}

export function createMailboxActions({ store, api, entities, scope, changes }: LetterContext) {
  const lists = { received: createRevision(), sent: createRevision() }
  const countLoads = createRevision()
  // Set only by a refresh that succeeded, so after a failed one the shown list can still go on
  // from its former place.
  let pagers: Partial<Record<LetterBox, LetterMailboxPager>> = {}
  let further: Partial<Record<LetterBox, Promise<void>>> = {}
  let refresh: { category: MailboxCategory; done: Promise<void> } | null = null

  function updateMailbox(box: LetterBox, fields: Partial<LetterMailbox>): void {
    // Read at the moment of writing, because the other box may have changed while this one was
    // loading.
    const { mailboxes } = store.getState()
    store.update({ mailboxes: { ...mailboxes, [box]: { ...mailboxes[box], ...fields } } })
  }

  /** Loads as many letters as were shown, so that a long list doesn't shrink. */
  async function refreshMailbox(box: LetterBox, category: MailboxCategory): Promise<void> {
    const { loaded, ids } = store.getState().mailboxes[box]
    const pager = new LetterMailboxPager(box, category, (query, cursor) => api.fetchLetters(query, cursor))
    // Stepping the list's revision also outdates a further page that is still loading for it.
    const isSameList = allCurrent(scope.mark(), lists[box].begin())
    const isCurrent = () => isSameList() && store.getState().mailboxCategory === category
    const isFresh = changes.mark()
    // Taken before the request, so that a patch made while it runs is newer than the letters it
    // brings.
    const version = entities.nextVersion()
    // The outdated page load no longer cleans up after itself, so its promise is removed here.
    delete further[box]
    updateMailbox(box, { loading: true, loadingMore: false, error: null, errorMore: false })
    try {
      const letters: Letter[] = []
      // Runs at least once. With 45 letters shown and 20 coming each time it stops at 60; a list
      // never loaded stops after the first round.
      do {
        letters.push(...(await pager.next(isCurrent)))
        if (!isCurrent()) return
      } while (letters.length < (loaded ? ids.length : 0) && pager.hasMore)
      pagers[box] = pager
      // Letters go in before their ids, so that no screen meets an id without a letter.
      entities.merge(letters, version)
      updateMailbox(box, { ids: joined([], letters), loaded: true, hasMore: pager.hasMore })
    } catch (error) {
      if (isCurrent()) updateMailbox(box, { error: errorTextOf(error) })
    } finally {
      // A change during the load may be missing from the answer, so the list stays stale.
      if (isCurrent()) updateMailbox(box, { loading: false, stale: !isFresh() })
    }
  }

  // A failure ends in countsError and doesn't reject, so it can't break a refresh that waits for
  // it.
  async function refreshCounts(): Promise<void> {
    const isCurrent = allCurrent(scope.mark(), countLoads.begin())
    store.update({ countsLoading: true })
    try {
      const counts = await api.fetchCounts()
      if (isCurrent()) store.update({ counts, countsError: null })
    } catch (error) {
      if (isCurrent()) store.update({ countsError: errorTextOf(error) })
    } finally {
      if (isCurrent()) store.update({ countsLoading: false })
    }
  }

  /** Both lists and the counts. */
  function refreshLetters({ mailboxKey }: MailboxFilter = {}): Promise<void> {
    const category: MailboxCategory = mailboxKey ?? 'all'
    // Only the same category may join; another one starts its own refresh and overtakes this one.
    if (refresh?.category === category) return refresh.done
    if (store.getState().mailboxCategory !== category) {
      pagers = {}
      further = {}
      // Must come before the loads start: they read the category to know whether they are current,
      // and the emptied list to know how much to load.
      store.update({ mailboxCategory: category, mailboxes: { received: NEW_MAILBOX, sent: NEW_MAILBOX } })
    }
    store.update({ mailboxRefreshing: true })
    const loads = [refreshMailbox('received', category), refreshMailbox('sent', category), refreshCounts()]
    const running = {
      category,
      done: Promise.all(loads).then(() => {
        // An overtaken refresh must neither forget its successor nor switch off the indicator for
        // it.
        if (refresh !== running) return
        refresh = null
        store.update({ mailboxRefreshing: false })
      }),
    }
    refresh = running
    return running.done
  }

  async function ensureMailbox(filter: MailboxFilter = {}): Promise<void> {
    const { mailboxCategory, mailboxes } = store.getState()
    const isFresh = Object.values(mailboxes).every(({ loaded, stale }) => loaded && !stale)
    if (mailboxCategory !== (filter.mailboxKey ?? 'all') || !isFresh) await refreshLetters(filter)
  }

  async function loadMoreLetters(box: LetterBox = 'received'): Promise<void> {
    const { mailboxCategory, mailboxes } = store.getState()
    const { error, errorMore, loading, hasMore } = mailboxes[box]
    // The list itself failed, so it is read from the start. After a failed further page the same
    // pager is asked again instead.
    if (error !== null && !errorMore) {
      return refreshLetters({ mailboxKey: mailboxCategory === 'all' ? undefined : mailboxCategory })
    }
    const pager = pagers[box]
    if (!pager || loading || !hasMore) return
    await (further[box] ??= loadFurther(box, pager))
  }

  async function loadFurther(box: LetterBox, pager: LetterMailboxPager): Promise<void> {
    // Only marked, not stepped: a further page doesn't outdate a refresh, but a refresh outdates
    // it.
    const isCurrent = allCurrent(scope.mark(), lists[box].mark())
    const version = entities.nextVersion()
    updateMailbox(box, { loadingMore: true, error: null, errorMore: false })
    try {
      const letters = await pager.next(isCurrent)
      if (!isCurrent()) return
      entities.merge(letters, version)
      // Read after the wait, so the page is added to the list as it is now.
      const { ids } = store.getState().mailboxes[box]
      updateMailbox(box, { ids: joined(ids, letters), hasMore: pager.hasMore })
    } catch (error) {
      if (isCurrent()) updateMailbox(box, { error: errorTextOf(error), errorMore: true })
    } finally {
      if (isCurrent()) {
        delete further[box]
        updateMailbox(box, { loadingMore: false })
      }
    }
  }

  function reset(): void {
    for (const load of [lists.received, lists.sent, countLoads]) load.begin()
    pagers = {}
    further = {}
    refresh = null
  }

  return { reset, actions: { refreshLetters, ensureMailbox, loadMoreLetters, refreshCounts } }
}

/**
 * A letter that comes again keeps its first place: a, b joined with b, c gives a, b, c.
 */
const joined = (ids: string[], letters: Letter[]): string[] => [
  ...new Set([...ids, ...letters.map(({ letterPublicId }) => letterPublicId)]),
]

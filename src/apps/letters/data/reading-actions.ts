/*
 * Loads the letter being read and the thread around it. Every fetch of a letter goes through
 * detail, which shares running requests by id and merges the answer into the entities; the state
 * itself keeps only ids and flags. Reading and thread each have their own revision, so opening
 * another letter outdates the former reading without touching the thread. Failures of a letter are
 * written to the state and also thrown, those of a thread are only written.
 */
import type { LetterContext } from './letter-context'
import type { Letter } from './letter-records'
import { NO_THREAD } from './letters-state'
import { allCurrent, createRevision, errorTextOf } from './revision'

/** The letter that is being read, and the letters it belongs to. */
export function createReadingActions({ store, api, entities, scope, changes }: LetterContext) {
  const readings = createRevision()
  const threads = createRevision()
  const details = new Map<string, Promise<Letter>>()
  let threadRequest: { id: string; done: Promise<void> } | null = null

  // Force starts a new request even if one is running, and later callers join the new one. The
  // older request goes on for those who already wait for it.
  function detail(id: string, force = false): Promise<Letter> {
    const running = details.get(id)
    if (running && !force) return running
    const request = fetchDetail(id).finally(() => {
      // A forced request may have taken this place in the meantime; then it stays.
      if (details.get(id) === request) details.delete(id)
    })
    details.set(id, request)
    return request
  }

  async function fetchDetail(id: string): Promise<Letter> {
    const isCurrent = scope.mark()
    const version = entities.claim(id)
    const letter = await api.fetchLetter(id)
    // After a switch of identity the caller still gets the letter, but it isn't kept.
    if (isCurrent()) entities.merge([letter], version)
    return letter
  }

  async function refreshLetter(id: string, force = false): Promise<void> {
    // A letter nobody is reading is only fetched; the reading flags belong to another one.
    if (store.getState().readingId !== id) {
      await detail(id, force)
      return
    }
    const isSameReading = allCurrent(scope.mark(), readings.begin())
    const isCurrent = () => isSameReading() && store.getState().readingId === id
    const isFresh = changes.mark()
    store.update({ readingLoading: true, readingError: null })
    let isLoaded = false
    try {
      await detail(id, force)
      isLoaded = true
    } catch (error) {
      if (isCurrent()) store.update({ readingError: errorTextOf(error) })
      throw error
    } finally {
      // Looked up in the entities rather than in the answer, because a merge can keep a text that
      // the answer lacked.
      const hasText = typeof store.getState().entities[id]?.paperBody === 'string'
      // A letter that loaded without its text counts as stale, even when nothing changed
      // meanwhile.
      const readingStale = !isFresh() || (isLoaded && !hasText)
      if (isCurrent()) store.update({ readingLoading: false, readingStale })
    }
  }

  function readLetter(id: string): Promise<void> {
    // Set first, or refreshLetter would take the letter for one that nobody reads and show neither
    // loading nor error.
    store.update({ readingId: id })
    return refreshLetter(id)
  }

  function releaseLetter(id?: string): void {
    // A screen that closes late can't release its successor's letter. Without an id whatever is
    // open gets released.
    if (id && store.getState().readingId !== id) return
    readings.begin()
    store.update({ readingId: null, readingLoading: false, readingError: null })
  }

  async function loadThread(id: string): Promise<void> {
    if (!id) return
    if (threadRequest?.id === id) return threadRequest.done
    const { threadIds, threadLoaded, threadStale, threadError } = store.getState()
    // Any letter of the shown thread will do, not only its root.
    const isShown = threadIds.includes(id)
    if (isShown && threadLoaded && !threadStale && !threadError) return
    threadRequest = { id, done: fetchThread(id, isShown) }
    await threadRequest.done
  }

  // A thread that is already shown stays visible while it loads again; another one is emptied
  // first.
  async function fetchThread(id: string, isShown: boolean): Promise<void> {
    const isCurrent = allCurrent(scope.mark(), threads.begin())
    const isFresh = changes.mark()
    const version = entities.nextVersion()
    store.update({
      threadLoading: true,
      threadLoadingMore: false,
      threadError: null,
      threadErrorMore: false,
      ...(!isShown && NO_THREAD),
    })
    try {
      const { letters, rootLetterPublicId } = await api.fetchThread(id)
      if (!isCurrent()) return
      entities.merge(letters, version)
      const threadIds = [...new Set(letters.map(({ letterPublicId }) => letterPublicId))]
      store.update({ threadRootId: rootLetterPublicId, threadIds, threadLoaded: true, threadHasMore: false })
    } catch (error) {
      if (isCurrent()) store.update({ threadError: errorTextOf(error) })
    } finally {
      if (isCurrent()) {
        // Whoever hears that it is stale again may ask at once.
        threadRequest = null
        store.update({ threadLoading: false, threadLoadingMore: false, threadStale: !isFresh() })
      }
    }
  }

  function reset(): void {
    readings.begin()
    threads.begin()
    details.clear()
    threadRequest = null
  }

  return { reset, actions: { refreshLetter, readLetter, releaseLetter, loadThread } }
}

/*
 * Loads the catalogue into the store and keeps it in step with surfaces that are saved or deleted.
 * Callers share one running request unless they force a new one, and a superseded load passes its
 * waiters on to the newer. Changes made during a load are applied to the store at once and
 * replayed on the answer. The marks from scope and loads keep late answers out of the store.
 */
import type { LetterContext } from './letter-context'
import type { LetterCatalog, LetterSurface, LetterSurfaceInput, LetterSurfaceKind } from './letter-records'
import { allCurrent, createRevision, errorTextOf } from './revision'

type CatalogChange = (catalog: LetterCatalog) => LetterCatalog

interface CatalogRequest {
  done: Promise<void>
  /** Made while it runs; the answer doesn't know of them. */
  changes: CatalogChange[]
}

const LISTS = { paper: 'papers', envelope: 'envelopes' } as const
/** The library shows something that the server no longer has like this. */
const OUTDATED = ['letter_appearance_conflict', 'letter_appearance_missing']

export function createCatalogActions({ store, api, scope }: LetterContext) {
  const loads = createRevision()
  let request: CatalogRequest | null = null

  function loadCatalog(force = false): Promise<void> {
    if (request && !force) return request.done
    const changes: CatalogChange[] = []
    // The callback reads running after the assignment, because then calls it back later even if
    // the fetch has already ended.
    const running: CatalogRequest = { changes, done: fetchCatalog(changes).then(() => settled(running)) }
    request = running
    return running.done
  }

  /** Who waits for a catalogue gets the newest. */
  function settled(ended: CatalogRequest): Promise<void> | void {
    // After a reset without a new load there is no request left, and the waiters are simply let
    // go.
    if (request === ended) request = null
    else return request?.done
  }

  async function fetchCatalog(changes: CatalogChange[]): Promise<void> {
    // loads.begin() also makes an earlier load outdated, so a forced reload can't be overwritten
    // by the one before it.
    const isCurrent = allCurrent(scope.mark(), loads.begin())
    store.update({ catalogLoading: true, catalogError: null })
    try {
      const fetched = await api.fetchCatalog()
      if (!isCurrent()) return
      // The server may have answered before or after a change, so replaying must do no harm:
      // withSaved replaces an entry with the same key, and deleting an absent key changes nothing.
      const catalog = changes.reduce((all, change) => change(all), fetched)
      store.update({ catalog, catalogLoaded: true, catalogLoading: false })
    } catch (error) {
      // The error ends here and goes into the store, so waiting for loadCatalog doesn't reveal a
      // failed fetch.
      if (isCurrent()) store.update({ catalogLoading: false, catalogError: errorTextOf(error) })
    }
  }

  async function ensureCatalog(): Promise<void> {
    // A failed load doesn't set catalogLoaded, so the next call tries again.
    if (!store.getState().catalogLoaded) await loadCatalog()
  }

  /** Also for a catalogue that is on its way and doesn't know of the change yet. */
  function applySurfaceChange(change: CatalogChange): void {
    request?.changes.push(change)
    store.update({ catalog: change(store.getState().catalog) })
  }

  async function withFreshLibrary<Answer>(isCurrent: () => boolean, work: Promise<Answer>): Promise<Answer> {
    try {
      return await work
    } catch (error) {
      // The reload ends before the error is passed on, so the caller handles it with the library
      // already refreshed, unless the reload failed too.
      if (OUTDATED.includes(errorTextOf(error)) && isCurrent()) await loadCatalog(true)
      throw error
    }
  }

  async function saveSurface(kind: LetterSurfaceKind, input: LetterSurfaceInput): Promise<LetterSurface> {
    const isCurrent = scope.mark()
    const saved = await withFreshLibrary(isCurrent, api.saveSurface(kind, input))
    // After a change of identity the caller still gets the saved surface, but the store is left
    // alone.
    if (isCurrent()) applySurfaceChange((catalog) => changed(catalog, kind, (list) => withSaved(list, saved)))
    return saved
  }

  async function deleteSurface(kind: LetterSurfaceKind, key: string, revision: number): Promise<void> {
    const isCurrent = scope.mark()
    await withFreshLibrary(isCurrent, api.deleteSurface(kind, key, revision))
    if (!isCurrent()) return
    applySurfaceChange((catalog) => changed(catalog, kind, (list) => list.filter((each) => each.key !== key)))
  }

  function reset(): void {
    // Outdates the running load; clearing request then lets the next loadCatalog start its own.
    loads.begin()
    request = null
  }

  return { reset, actions: { loadCatalog, ensureCatalog, saveSurface, deleteSurface } }
}

function changed(
  catalog: LetterCatalog,
  kind: LetterSurfaceKind,
  change: (list: LetterSurface[]) => LetterSurface[],
): LetterCatalog {
  return { ...catalog, [LISTS[kind]]: change(catalog[LISTS[kind]]) }
}

/** In place of its older self, or first. */
function withSaved(list: LetterSurface[], saved: LetterSurface): LetterSurface[] {
  if (!list.some(({ key }) => key === saved.key)) return [saved, ...list]
  // If revision 3 was saved, a listed 4 stays, while 2, 3 or a missing revision gives way. Entries
  // with other keys stay as they are.
  const isNewer = ({ key, revision = 0 }: LetterSurface) =>
    key !== saved.key || revision > (saved.revision ?? 0)
  return list.map((each) => (isNewer(each) ? each : saved))
}

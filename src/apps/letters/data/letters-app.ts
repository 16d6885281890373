/*
 * Puts the letters app together: one store, one api and one entity cache go into a shared context,
 * from which the mailbox, reading, catalog and signal parts are built. Two revisions in that
 * context steer the running loads. A step of scope makes their results void, while a step of
 * changes lets them land but leaves them marked as stale. Signals come last because they call back
 * into the mailbox and reading actions.
 */
import type { AppServiceDeps } from '@/core/app-service'
import { createAppStore } from '@/core/app-store'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { textOf } from '@/platform/read-values'
import { createCatalogActions } from './catalog-actions'
import { LetterApi } from './letter-api'
import { LetterEntities } from './letter-entities'
import { createLetterSignals, LETTERS_APP_ID } from './letter-signals'
import { LETTER_INITIAL_STATE } from './letters-state'
import { createMailboxActions } from './mailbox-actions'
import { createReadingActions } from './reading-actions'
import { createRevision } from './revision'

export function createLetterApp({ signal, commandRouter, httpBase, getAccessToken }: AppServiceDeps) {
  const store = createAppStore(LETTERS_APP_ID, LETTER_INITIAL_STATE)
  const api = new LetterApi(httpBase, getAccessToken, getActingCharacterId)
  const entities = new LetterEntities(store)
  const context = { store, api, entities, scope: createRevision(), changes: createRevision() }

  const mailbox = createMailboxActions(context)
  const reading = createReadingActions(context)
  const catalog = createCatalogActions(context)

  /** All that is shown stays, but screens read it again. */
  function invalidate(): void {
    // Stepped before the store tells its subscribers: a load that one of them starts at once then
    // counts as fresh, not as begun before the change.
    context.changes.begin()
    const { received, sent } = store.getState().mailboxes
    store.update({
      mailboxes: { received: { ...received, stale: true }, sent: { ...sent, stale: true } },
      readingStale: true,
      threadStale: true,
    })
  }

  const signals = createLetterSignals(signal, context, {
    invalidate,
    refreshLetter: reading.actions.refreshLetter,
    refreshCounts: mailbox.actions.refreshCounts,
  })

  /** Another identity writes and receives other letters. */
  function resetScope(): void {
    // The order matters. Running loads expire first, then the parts forget their shared promises,
    // and the state is emptied last, so that whoever reacts to the empty state starts new loads
    // instead of joining old ones.
    context.scope.begin()
    context.changes.begin()
    for (const part of [entities, mailbox, reading, catalog, signals]) part.reset()
    store.update(LETTER_INITIAL_STATE)
  }

  commandRouter.register(store.appId, ({ commandType, payload }) => {
    // A change that names no character counts for whoever acts; one that names another character
    // is passed over.
    const whose = textOf(payload?.maskCharacterId)
    if (commandType === 'corvaneletter.changed' && (!whose || whose === getActingCharacterId())) invalidate()
  })

  const actions = {
    invalidate,
    resetScope,
    ...mailbox.actions,
    ...reading.actions,
    ...catalog.actions,
    ...signals.actions,
  }
  return { store, actions, api, forgets: { persona: resetScope } }
}

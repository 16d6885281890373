/*
 * Reads and changes how a character posts unasked, with one record per character id in a shared
 * state slice. A read creates the default record, so the routes and other callers get the stored
 * object itself; the patch route edits it in place and then reports the change. When people are
 * removed, the records of characters that can no longer be found are dropped.
 */
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson } from '../http'
import { charactersOf, findCharacter, onPeopleGone, ownCharacter } from './characters'

export interface AutoPostPref {
  enabled: boolean
  /** Asks on the character's page whether to follow them, until the user has answered. */
  showSubscribePrompt: boolean
  autoVisibilityMode: 'public' | 'private' | 'selected'
  autoVisibleFriends: { characterId: string; virtualAccountId: string }[]
}

const prefsIn = (backend: Backend) =>
  backend.state.slice<Record<string, AutoPostPref>>('autoPostPrefs', () => ({}))

export function autoPostPrefOf(backend: Backend, characterId: string): AutoPostPref {
  // The default is stored as it is handed out, so a change to the returned object changes the
  // state.
  return (prefsIn(backend)[characterId] ??= {
    enabled: false,
    showSubscribePrompt: true,
    autoVisibilityMode: 'public',
    autoVisibleFriends: [],
  })
}

/** Whether a character posts to the friend circle on its own, and who may see it. */
export const autoPostPrefs: CreateDomain = (backend) => {
  onPeopleGone(backend, () => {
    for (const id of Object.keys(prefsIn(backend)))
      if (!findCharacter(backend, id)) delete prefsIn(backend)[id]
  })
  return {
    routes(app) {
      const path = '/v1/friendcircle/auto-post-prefs/:id'
      app.get(path, (context) => {
        const { id } = ownCharacter(backend, context.get('session').userId, context.req.param('id'))
        return context.json(autoPostPrefOf(backend, id))
      })
      app.patch(path, async (context) => {
        const { userId } = context.get('session')
        const pref = autoPostPrefOf(backend, ownCharacter(backend, userId, context.req.param('id')).id)
        const body = await readJson(context)
        const { enabled, dismissSubscribePrompt, autoVisibilityMode: mode } = body
        if (mode !== undefined) {
          // Thrown before any field is written, so a refused patch leaves the settings as they
          // were.
          if (mode !== 'public' && mode !== 'private' && mode !== 'selected') {
            throw new ApiFailure(400, 'invalid_visibility_mode')
          }
          // Either list may be missing; flat() then leaves an undefined in its place, which
          // matches no id.
          const chosen = [body.selectedFriendCharacterIds, body.selectedFriendVirtualAccountIds].flat()
          pref.autoVisibilityMode = mode
          // Ids that don't belong to the user's characters fall out here. A mode other than
          // selected empties the list, so going back to selected needs the ids sent again.
          pref.autoVisibleFriends = charactersOf(backend, userId)
            .filter(
              (each) =>
                mode === 'selected' && [each.id, each.virtualAccountId].some((id) => chosen.includes(id)),
            )
            .map(({ id, virtualAccountId }) => ({ characterId: id, virtualAccountId }))
        }
        if (typeof enabled === 'boolean') pref.enabled = enabled
        // The prompt can be dismissed here but not brought back.
        if (dismissSubscribePrompt === true) pref.showSubscribePrompt = false
        backend.state.changed()
        return context.json(pref)
      })
    },
  }
}

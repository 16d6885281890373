/*
 * Joins the request modules into one api object over a shared `http` record that holds the base
 * address and the token getter. `setHttpBase` changes that record in place, so that the functions
 * bound to it follow without being bound again.
 */
import type { ChatHttp } from './api/chat-http'
import * as chineseCompanion from './api/chinese-companion'
import * as friends from './api/friends'
import * as groups from './api/groups'
import * as messageMedia from './api/message-media'
import * as messagePages from './api/message-pages'
import * as messageSearch from './api/message-search'
import * as readsAndDeletes from './api/reads-and-deletes'
import * as scopedPrefs from './api/scoped-prefs'
import * as voiceCalls from './api/voice-calls'
import { bindContext } from './bind-context'

/** The chat app's calls to the server. It keeps nothing, repeats nothing and caches nothing. */
export function createChatApi(httpBase: string, getAccessToken: ChatHttp['getAccessToken'] = () => null) {
  // The token is handed over as a function, so a later sign-in needs no new api.
  const http: ChatHttp = { base: withoutTrailingSlash(httpBase), getAccessToken }
  return {
    setHttpBase(origin: string): void {
      http.base = withoutTrailingSlash(origin)
    },
    ...bindContext(
      http,
      messagePages,
      messageSearch,
      messageMedia,
      chineseCompanion,
      voiceCalls,
      readsAndDeletes,
      friends,
      groups,
      scopedPrefs,
    ),
  }
}

export type ChatApi = ReturnType<typeof createChatApi>

/**
 * Takes off one slash at most: `/a/` becomes `/a`, and `/a//` becomes `/a/`.
 */
const withoutTrailingSlash = (origin: string) => origin.replace(/\/$/, '')

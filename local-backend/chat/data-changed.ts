import type { Backend } from '../context'
import { CHAT_APP } from './delivery'

type ChangedDomain = 'friend_request' | 'friendships' | 'blocks' | 'conversations'

/** Keeps what was changed, and has the user's pages read it again. */
export function dataChanged(backend: Backend, userId: string, ...domains: ChangedDomain[]): void {
  backend.state.changed()
  for (const domain of domains) {
    const payload = { domain }
    backend.hub.command(userId, { appId: CHAT_APP, commandType: `${CHAT_APP}.data_changed`, payload })
  }
}

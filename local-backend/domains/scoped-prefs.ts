/*
 * Reads and patches the small settings that an account keeps about a conversation or a friend.
 * Both routes first resolve the subject and then work on the stored record itself, so a patch
 * changes it in place and reports the change once. Conversation settings live in the account's
 * inbox entry, friend settings in a slice of their own. A patch also refreshes fields derived from
 * the raw keys: the pin time, or the friend's remark on the direct conversation.
 */
import {
  CONVERSATION_PINNED_PREF_KEY,
  WECHAT_PEER_REMARK_PREF_KEY,
} from '../../src/apps/chat/data/rules/scoped-pref-keys'
import { accountOf } from '../chat/message-routes'
import { directId, inboxOf } from '../chat/records'
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text } from '../http'

type Prefs = Record<string, unknown>

const PATH = '/v1/rerazozivuriv/scoped-prefs'

/** A conversation's settings go when the account deletes the conversation, a friend's stay. */
function prefsOf(backend: Backend, account: string, subjectType: string, subjectId: string): Prefs {
  if (subjectType === 'conversation') return inboxOf(backend, account, subjectId).prefs
  const ofFriends = backend.state.slice<Record<string, Prefs>>('friendPrefs', () => ({}))
  // The key has a direction: what A keeps about B is "A|B", apart from "B|A". A first read creates
  // the empty record.
  return (ofFriends[`${account}|${subjectId}`] ??= {})
}

/** The remark that this account gave a friend. */
export function remarkFor(backend: Backend, account: string, peerAccount: string): string | null {
  return text(prefsOf(backend, account, 'friend_peer', peerAccount)[WECHAT_PEER_REMARK_PREF_KEY]) || null
}

/** Small settings that an account keeps for a conversation or a friend. */
export const scopedPrefs: CreateDomain = (backend) => ({
  routes(app) {
    app.get(PATH, (context) => {
      const { subjectType, subjectId } = subjectFrom(context.req.query())
      return context.json({ prefs: prefsOf(backend, accountOf(backend, context), subjectType, subjectId) })
    })

    app.patch(PATH, async (context) => {
      const body = await readJson(context)
      const account = accountOf(backend, context, body)
      const { subjectType, subjectId } = subjectFrom(body)
      const prefs = prefsOf(backend, account, subjectType, subjectId)
      // Keys that the patch leaves out keep their values.
      Object.assign(prefs, isRecord(body.prefs) ? body.prefs : {})
      if (subjectType === 'conversation') {
        prefs.pinnedAt = prefs[CONVERSATION_PINNED_PREF_KEY] ?? null
      } else {
        const conversation = directId(account, subjectId)
        inboxOf(backend, account, conversation).prefs.wechatPeerRemark =
          text(prefs[WECHAT_PEER_REMARK_PREF_KEY]) || null
      }
      backend.state.changed()
      return context.json({ prefs })
    })
  },
})

function subjectFrom(given: Record<string, unknown>): { subjectType: string; subjectId: string } {
  const subjectType = text(given.subjectType)
  const subjectId = text(given.subjectId)
  // Other types stop here, which lets prefsOf treat whatever is not a conversation as a friend.
  if (!['conversation', 'friend_peer'].includes(subjectType) || !subjectId) {
    throw new ApiFailure(400, 'invalid_subject')
  }
  return { subjectType, subjectId }
}

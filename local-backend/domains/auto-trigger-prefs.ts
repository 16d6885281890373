/*
 * Lists the built-in behaviours with an on or off state per user, and lets the user switch one.
 * Just the refusals are stored, as keys built from character and verb, so a behaviour counts as on
 * until it is switched off.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson } from '../http'

const BEHAVIOURS = [
  {
    systemCharacterId: 'corvanepet',
    factVerb: 'chatter',
    labelForUser: '桌宠主动叨叨',
    subtitleForUser: '小家伙会自己找话说',
  },
]

/** What the characters of the house do unasked. */
export const autoTriggerPrefs: CreateDomain = (backend) => {
  const refused = backend.state.slice<Record<string, string[]>>('autoTriggerPrefs', () => ({}))
  // A missing field becomes the word undefined, which matches no behaviour and ends in the 404.
  const keyOf = ({ systemCharacterId, factVerb }: Record<string, unknown>) =>
    `${String(systemCharacterId)}:${String(factVerb)}`
  const answer = (userId: string) => ({
    items: BEHAVIOURS.map((each) => ({ ...each, enabled: !refused[userId]?.includes(keyOf(each)) })),
  })

  return {
    routes(app) {
      const path = '/v1/user/auto-trigger-prefs'
      app.get(path, (context) => context.json(answer(context.get('session').userId)))
      app.put(path, async (context) => {
        const { userId } = context.get('session')
        const body = await readJson(context)
        const key = keyOf(body)
        if (!BEHAVIOURS.some((each) => keyOf(each) === key)) throw new ApiFailure(404, 'behaviour_not_found')
        // Taking the key out first keeps it from being stored twice when the same behaviour is
        // refused again.
        const others = (refused[userId] ?? []).filter((each) => each !== key)
        refused[userId] = body.enabled === true ? others : [...others, key]
        backend.state.changed()
        return context.json(answer(userId))
      })
    },
  }
}

/*
 * Offers a fixed choice of models, remembers on the user record which one was picked, and prices a
 * reply by that pick. The list route, the change route and the price all read the same two user
 * fields, the route of inference and the profile id, and a user without a pick counts as having
 * the first model.
 */
import type { Backend, CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { userOf } from '../accounts/users'

/** The models that a user chooses from; here they all speak through the same writer. */
const MODELS = [
  {
    id: 'warm',
    label: '暖光',
    model: 'local-warm',
    marketingCopy: '细腻、会接话，适合慢慢聊',
    displayBatteryCost: 2,
    displayBatteryOriginalCost: 3,
  },
  {
    id: 'swift',
    label: '轻风',
    model: 'local-swift',
    marketingCopy: '回得快，用电省',
    displayBatteryCost: 1,
    displayBatteryOriginalCost: null,
  },
  {
    id: 'deep',
    label: '深海',
    model: 'local-deep',
    marketingCopy: '记得更久，想得更多',
    displayBatteryCost: 5,
    displayBatteryOriginalCost: null,
  },
]

/** In batteries; whoever lets their own phone think pays nothing. */
export function replyCostOf(backend: Backend, userId: string): number {
  const { inferenceRoute, cloudInferenceProfileId } = userOf(backend, userId)
  // The price follows the pick: 1 for swift, 5 for deep, and 2 for an unset or unknown id, which
  // falls back to warm. On the edge route the pick stays stored but costs 0.
  const chosen = MODELS.find(({ id }) => id === cloudInferenceProfileId) ?? MODELS[0]!
  return inferenceRoute === 'edge' ? 0 : chosen.displayBatteryCost
}

export const cloudInference: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/cloud-inference-options', (context) => {
      const chosen = userOf(backend, context.get('session').userId).cloudInferenceProfileId ?? MODELS[0]!.id
      return context.json({ items: MODELS.map((model) => ({ ...model, selected: model.id === chosen })) })
    })
    app.patch('/v1/me/cloud-inference-profile', async (context) => {
      const profileId = text((await readJson(context)).profileId)
      // Checked before anything is written, so a refused id leaves the earlier choice as it was.
      if (!MODELS.some(({ id }) => id === profileId)) throw new ApiFailure(400, 'model_unknown')
      const user = userOf(backend, context.get('session').userId)
      // Picking a model also moves the user back to the cloud route, so replies cost batteries
      // again after a time on the edge.
      Object.assign(user, { inferenceRoute: 'cloud', cloudInferenceProfileId: profileId })
      backend.state.changed()
      return context.json({ inferenceRoute: 'cloud', cloudInferenceProfileId: profileId })
    })
  },
})

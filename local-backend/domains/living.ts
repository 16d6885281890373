import type { CreateDomain } from '../context'
import { ApiFailure } from '../http'
import { ownCharacter } from './characters'

const EVERY_MS = 90 * 60 * 1000

/** When characters next do something of their own accord: each in its own rhythm. */
export const living: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/characters/:id/living-next-tick', (context) => {
      const character = ownCharacter(backend, context.get('session').userId, context.req.param('id'))
      if (character.characterType === 'persona') throw new ApiFailure(404, 'living_instance_not_found')
      const lived = Date.now() - Date.parse(character.createdAt)
      const nextTickAt = new Date(Date.now() + EVERY_MS - (lived % EVERY_MS)).toISOString()
      return context.json({
        nextTickAt,
        status: 'enabled',
        proactiveChannelPaused: false,
        proactiveBatteryPaused: false,
      })
    })
  },
})

/*
 * Takes down a character's avatar or reference photo on a control request and notifies the owner
 * that a picture failed review.
 */
import type { CreateDomain } from '../context'
import { notify } from '../engagement/notify'
import { ApiFailure, readJson, text } from '../http'
import { findCharacter } from './characters'
import { withdrawReferencePhoto } from './reference-photos'

/** Lets a test or a demo play the review that takes a picture down. */
export const imageReview: CreateDomain = (backend) => ({
  control(app) {
    app.post('/withdraw-image', async (context) => {
      const { characterId, purpose } = await readJson(context)
      const character = findCharacter(backend, text(characterId))
      if (!character) throw new ApiFailure(404, 'not_found')
      if (purpose === 'avatar') {
        // Key and URL describe the same picture, so they are emptied together.
        Object.assign(character, { avatarObjectKey: null, avatarUrl: '' })
        backend.state.changed()
      } else {
        // Any purpose other than 'avatar' lands here, and the notice below is worded by the same
        // test.
        withdrawReferencePhoto(backend, character.id)
      }
      // The recipient comes from the character record; the request names no user.
      notify(backend, character.ownerUserId, {
        source: 'ugc_image_review',
        category: 'system',
        title: '图片未通过审核',
        body: purpose === 'avatar' ? '头像已恢复为默认样式' : '有一张照片已被移除',
        target: '',
        data: { characterId: character.id, purpose },
      })
      return context.json({})
    })
  },
})

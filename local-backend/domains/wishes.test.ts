// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { signUp, startLocalServer } from '../test-server'

/**
 * Just the fields of a draft that this test reads; the route sends more.
 */
interface Draft {
  status: string
  displayName: string
  structuredProfile: Record<string, unknown>
  ttsVoiceId: string
  catalogPhotoUrl: string
}

test('a wish is paid once, brings one person, and costs nothing when it fails', async () => {
  const { ask, signal, addPersona, userId } = await signUp(startLocalServer())
  await addPersona()
  // The id goes along as the signal's own id, so calling this twice with the same one stands for a
  // repeated request.
  const wish = (id: string) => {
    const payload = { mode: 'sentence', wishText: '一个会做饭的同桌', imageObjectKeys: [] }
    return signal<{ draftId: string }>('tuijian.wish_character_draft_request', payload, { id })
  }
  const batteries = async () =>
    (await ask<{ asset: { availableCoinBalance: number } }>('GET /v1/battery-store/assets')).asset
      .availableCoinBalance
  const draftOf = async (id: string) =>
    (await ask<{ draft: Draft }>(`GET /v1/tuijian/wish-character/drafts/${id}`)).draft

  const before = await batteries()
  const { draftId } = await wish('one')
  expect(await wish('one')).toMatchObject({ draftId, deduped: true })
  // A sentence without pictures costs 12. Had the repeat been charged too, the difference would be
  // 24.
  expect(before - (await batteries())).toBe(12)
  // The draft forms after a delay on the backend, so it is polled until its status has moved on
  // from pending.
  const draft = await vi.waitFor(async () => {
    const found = await draftOf(draftId)
    expect(found).toMatchObject({ status: 'generated', structuredProfile: { occupation: ['厨师'] } })
    return found
  })

  const { displayName, structuredProfile, ttsVoiceId } = draft
  // Leaves the setting blocks out of the profile that is sent back to create the character.
  const { writer_detailed_setting_blocks: _blocks, ...profile } = structuredProfile
  const person = {
    displayName,
    structuredProfile: profile,
    ttsVoiceId,
    editorTemplateKey: 'ca_tuijian_wish',
    catalogPhoto: true,
    matchedAvatar: true,
    draftId,
  }
  const create = () => ask<{ character: { id: string } }>('POST /v1/tuijian/characters', person)
  const { character } = await create()
  // The same draft sent a second time must lead to the same character, not to a twin.
  expect((await create()).character.id).toBe(character.id)
  const { photos } = await ask(`GET /v1/characters/${character.id}/reference-photos`)
  expect(photos).toMatchObject([{ url: expect.stringContaining(draft.catalogPhotoUrl) }])

  await ask('POST /local/wishes/fail', { userId })
  // Read before the second wish is paid, so an equal balance at the end proves the refund.
  const left = await batteries()
  const failed = await wish('two')
  await vi.waitFor(async () => expect((await draftOf(failed.draftId)).status).toBe('failed'))
  expect(await batteries()).toBe(left)
})

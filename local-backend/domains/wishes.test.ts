// @vitest-environment node
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { createLocalBackend } from '../server'

test('a wish is paid once, brings one person, and costs nothing when it fails', async () => {
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'wishes-'))
  const local = createLocalBackend({ stateDir, instant: true })
  let token = ''
  const ask = async (route: string, body?: object) => {
    const [method, address] = route.split(' ')
    const headers = { authorization: `Bearer ${token}` }
    const request = new Request(`http://phone.test${address}`, {
      method,
      headers,
      body: body && JSON.stringify(body),
    })
    return (await local.fetch(request)).json()
  }
  const account = { username: 'anna', password: 'warm paper 1', deviceId: 'd' }
  const { accessToken, user } = await ask('POST /v1/auth/register', account)
  token = accessToken
  const { items: worlds } = await ask('GET /v1/worldbooks')
  const persona = { characterType: 'persona', displayName: '小满', worldbookId: worlds[0].id }
  await ask('POST /v1/character-editor/characters', {
    ...persona,
    structuredProfile: { gender: '女', age: '24' },
  })
  const wish = (clientEventId: string) => {
    const payload = { mode: 'sentence', wishText: '一个会做饭的同桌', imageObjectKeys: [] }
    const envelope = { userId: user.id, clientEventId, kind: 'tuijian.wish_character_draft_request', payload }
    return ask('POST /v1/gateway/signal', { id: clientEventId, envelope })
  }
  const batteries = async () => (await ask('GET /v1/battery-store/assets')).asset.availableCoinBalance
  const draftOf = async (id: string) => (await ask(`GET /v1/tuijian/wish-character/drafts/${id}`)).draft

  const before = await batteries()
  const { draftId } = await wish('one')
  expect(await wish('one')).toMatchObject({ draftId, deduped: true })
  expect(before - (await batteries())).toBe(12)
  const draft = await vi.waitFor(async () => {
    const found = await draftOf(draftId)
    expect(found).toMatchObject({ status: 'generated', structuredProfile: { occupation: ['厨师'] } })
    return found
  })

  const { displayName, structuredProfile, ttsVoiceId } = draft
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
  const { character } = await ask('POST /v1/tuijian/characters', person)
  const again = await ask('POST /v1/tuijian/characters', person)
  expect(again.character.id).toBe(character.id)
  const { photos } = await ask(`GET /v1/characters/${character.id}/reference-photos`)
  expect(photos).toMatchObject([{ url: expect.stringContaining(draft.catalogPhotoUrl) }])

  await ask('POST /local/wishes/fail', { userId: user.id })
  const left = await batteries()
  const failed = await wish('two')
  await vi.waitFor(async () => expect((await draftOf(failed.draftId)).status).toBe('failed'))
  expect(await batteries()).toBe(left)

  local.close()
  fs.rmSync(stateDir, { recursive: true })
})

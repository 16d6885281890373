// @vitest-environment node
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import { createLocalBackend } from '../server'

const MINUTE_MS = 60_000

test('somebody calls once after a user who has left a meeting, where that is wanted', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'meet-'))
  const local = createLocalBackend({ stateDir, instant: false })
  let token = ''
  async function ask<T>(route: string, body?: object): Promise<T> {
    const [method, address] = route.split(' ')
    const headers = { authorization: `Bearer ${token}` }
    const request = new Request(`http://phone.test${address}`, {
      method,
      headers,
      body: JSON.stringify(body),
    })
    return (await (await local.fetch(request)).json()) as T
  }
  const account = { username: 'left', password: 'warm paper 1', deviceId: 'd' }
  const { accessToken, user } = await ask<{ accessToken: string; user: { id: string } }>(
    'POST /v1/auth/register',
    account,
  )
  token = accessToken
  const { items: worlds } = await ask<{ items: { id: string }[] }>('GET /v1/worldbooks')
  const persona = { characterType: 'persona', displayName: '小满', structuredProfile: { gender: '女' } }
  await ask('POST /v1/character-editor/characters', { ...persona, worldbookId: worlds[0]?.id })
  const { items: friends } = await ask<{ items: { id: string }[] }>('GET /v1/characters?characterType=npc')
  const envelope = {
    userId: user.id,
    clientEventId: 'begin',
    kind: 'jianmian.session_create',
    payload: { target: { kind: 'friend', characterId: friends[0]?.id } },
  }
  const { sessionId } = await ask<{ sessionId: string }>('POST /v1/gateway/signal', { id: 'begin', envelope })

  const badge = async () => {
    const { badges } = await ask<{ badges: { scope: string; value: number }[] }>('GET /v1/engagement/summary')
    return badges.find(({ scope }) => scope === 'shell.app.jianmian')?.value
  }
  const settings = (given: object) => ask('PATCH /v1/user/proactive-message/settings', given)
  const look = () => ask(`POST /v1/jianmian/sessions/${sessionId}/living-line-read`)
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE_MS)

  await settings({ quietHoursEnabled: false })
  await pass(8)
  expect(await badge()).toBe(0)
  await settings({ jianmianGlobalEnabled: true })
  await look()
  await pass(4)
  expect(await badge()).toBe(0)
  await pass(20)
  expect(await badge()).toBe(1)
  await look()
  expect(await badge()).toBe(0)

  local.close()
  fs.rmSync(stateDir, { recursive: true })
  vi.useRealTimers()
})

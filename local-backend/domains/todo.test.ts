// @vitest-environment node
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, test } from 'vitest'
import { createLocalBackend } from '../server'

test('only the persona who wrote a todo changes it', async () => {
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'todo-'))
  const local = createLocalBackend({ stateDir, instant: true })
  let token = ''
  const ask = async (route: string, body?: object, account = '') => {
    const [method, address] = route.split(' ')
    const headers = { authorization: `Bearer ${token}`, 'x-virtual-account-id': account }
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
  const newPersona = async (displayName: string): Promise<string> => {
    const persona = { characterType: 'persona', displayName, worldbookId: worlds[0].id }
    const structuredProfile = { gender: '女', age: '24' }
    return (await ask('POST /v1/character-editor/characters', { ...persona, structuredProfile }))
      .virtualAccountId
  }
  const [writer, other] = [await newPersona('小满'), await newPersona('阿宁')]
  const signal = (virtualAccountId: string, kind: string, payload: object) => {
    const clientEventId = crypto.randomUUID()
    const envelope = { userId: user.id, clientEventId, kind, virtualAccountId, payload }
    return ask('POST /v1/gateway/signal', { id: clientEventId, envelope })
  }
  const titles = async () =>
    (await ask('GET /v1/ziverorozuz/items', undefined, writer)).activeItems.map(
      ({ title }: { title: string }) => title,
    )

  const { items: friends } = await ask('GET /v1/characters?characterType=npc')
  await signal(writer, 'todo.create', { title: '写报告', companionCharacterId: friends[0].id })
  const [todo] = (await ask('GET /v1/ziverorozuz/items', undefined, writer)).activeItems
  await signal(other, 'todo.delete', { todoItemId: todo.id })
  expect(await titles()).toEqual(['写报告'])
  await signal(writer, 'todo.delete', { todoItemId: todo.id })
  expect(await titles()).toEqual([])

  local.close()
  fs.rmSync(stateDir, { recursive: true })
})

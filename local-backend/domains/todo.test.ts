// @vitest-environment node
import { expect, test } from 'vitest'
import { signUp, startLocalServer } from '../test-server'

test('only the persona who wrote a todo changes it', async () => {
  const { ask, signal, addPersona } = await signUp(startLocalServer())
  // Both personas belong to one user, so only the account sent with a signal tells them apart.
  const [writer, other] = [await addPersona('小满'), await addPersona('阿宁')]
  const todos = async () => {
    const address = 'GET /v1/ziverorozuz/items'
    return (await ask<{ activeItems: { id: string; title: string }[] }>(address, undefined, writer))
      .activeItems
  }
  const { items: friends } = await ask<{ items: { id: string }[] }>('GET /v1/characters?characterType=npc')
  await signal('todo.create', { title: '写报告', companionCharacterId: friends[0]?.id }, { account: writer })
  const [todo] = await todos()
  await signal('todo.delete', { todoItemId: todo?.id }, { account: other })
  expect(await todos()).toMatchObject([{ title: '写报告' }])
  await signal('todo.delete', { todoItemId: todo?.id }, { account: writer })
  expect(await todos()).toEqual([])
})

// @vitest-environment node
import fs from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import os from 'node:os'
import path from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { ChatContext } from '@/apps/chat/data/actions/context'
import {
  handleWalletMessage,
  recallMessage,
  sendStickerMessage,
  sendTextMessage,
  sendWalletMessage,
} from '@/apps/chat/data/actions/sending'
import { createChatApi } from '@/apps/chat/data/chat-api'
import { GatewayClient } from '@/core/gateway/gateway-client'
import { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { createLocalBackend, type LocalBackend } from '../server'

/** A server on a port of its own; a stop in the middle leaves only what its file held at that moment. */
interface Running {
  local: LocalBackend
  http: Server
  port: number
}

let running: Running[] = []
let clients: GatewayClient[] = []
let stateDir: string
let origin: string
let token: string
let userId: string
let account: string
let chatId: string

async function start(dir: string, port = 0): Promise<Running> {
  const local = createLocalBackend({ stateDir: dir, instant: true })
  const http = createServer(getRequestListener((request) => local.fetch(request)))
  http.on('upgrade', (request, socket, head) => local.upgrade(request, socket, head))
  await new Promise<void>((resolve) => http.listen(port, '127.0.0.1', resolve))
  const server = { local, http, port: (http.address() as AddressInfo).port }
  running.push(server)
  origin = `http://127.0.0.1:${server.port}`
  return server
}

async function call<T>(route: string, body?: object): Promise<T> {
  const [method, address] = route.split(' ') as [string, string]
  const response = await fetch(`${origin}${address}`, {
    method,
    headers: { authorization: `Bearer ${token}` },
    body: method === 'GET' ? undefined : JSON.stringify({ userId, ...body }),
  })
  return (await response.json()) as T
}

/** One open page: its own connection, as after a reload or in a second tab. */
async function openPage(): Promise<ChatContext> {
  const client = new GatewayClient({
    create(url) {
      const socket = new WebSocket(url)
      socket.binaryType = 'arraybuffer'
      return socket
    },
  })
  clients.push(client)
  await client.connect(`${origin.replace('http', 'ws')}/v1/gateway/ws`, token, 'device')
  const signal = new SignalSubmitter(client, userId, 'device')
  signal.setVirtualAccountIdProvider(() => account)
  return { signal } as unknown as ChatContext
}

const api = () => createChatApi(origin, () => token)
async function stored(body: string) {
  const { items } = await api().fetchMessagePage(userId, chatId, account)
  return items.filter((message) => message.body === body)
}
const balance = async () =>
  (await call<{ account: { balance: number } }>('GET /v1/wechat-wallet/account')).account.balance

beforeEach(async () => {
  vi.spyOn(console, 'info').mockReturnValue(undefined)
  stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'sending-'))
  await start(stateDir)
  const account1 = { username: 'xiaoman', password: 'warm paper 1', deviceId: 'device' }
  const admitted = await call<{ accessToken: string; user: { id: string } }>(
    'POST /v1/auth/register',
    account1,
  )
  token = admitted.accessToken
  userId = admitted.user.id
  const persona = { characterType: 'persona', displayName: '小满' }
  account = (await call<{ virtualAccountId: string }>('POST /v1/characters', persona)).virtualAccountId
  chatId = (await call<{ conversationLocalId: string }>('POST /local/chat/fill', { count: 3 }))
    .conversationLocalId
})

afterEach(() => {
  for (const client of clients) client.disconnect()
  for (const { local, http } of running) {
    local.close()
    http.close()
  }
  clients = []
  running = []
})

test('a message whose answer is lost with the line arrives once', async () => {
  const page = await openPage()
  await call('POST /local/fault', { path: 'rerazozivuriv.message', method: 'SIGNAL', mode: 'slow', ms: 80 })
  const sent = sendTextMessage(page, chatId, '在吗', null, 'event')
  await new Promise((resolve) => setTimeout(resolve, 40))
  await call('POST /local/drop')
  expect(await sent).toMatchObject({ clientEventId: 'event', messageId: expect.any(String) })
  expect(await stored('在吗')).toHaveLength(1)
})

test('what was answered survives a server that dies at that moment, and a repeat changes nothing', async () => {
  const page = await openPage()
  await new Promise((resolve) => setTimeout(resolve, 100))
  const ack = await sendTextMessage(page, chatId, '还在吗', null, 'event')
  const remains = fs.mkdtempSync(path.join(os.tmpdir(), 'sending-'))
  fs.cpSync(stateDir, remains, { recursive: true })

  await start(remains)
  const reloaded = await openPage()
  const repeated = await sendTextMessage(reloaded, chatId, '还在吗', null, 'event')
  expect(repeated).toMatchObject({ messageId: ack.messageId, deduped: true })
  expect(await stored('还在吗')).toHaveLength(1)
})

test('two tabs that retry the same message send it once', async () => {
  const tabs = await Promise.all([openPage(), openPage()])
  await Promise.all(tabs.map((tab) => sendTextMessage(tab, chatId, '一次就好', null, 'event')))
  expect(await stored('一次就好')).toHaveLength(1)
})

test('money is taken once, never beyond the balance, and the card comes first', async () => {
  const page = await openPage()
  const give = (amount: number, id: string) =>
    sendWalletMessage(page, chatId, 'transfer', amount, '午饭', null, id)
  await expect(give(1, 'early')).rejects.toMatchObject({ code: 'wechat_wallet_card_not_opened' })
  await call('POST /v1/wechat-wallet/open-card')
  await call('POST /v1/wechat-wallet/open-card')
  expect(await balance()).toBe(52_100)

  const tab = await openPage()
  await Promise.all([
    give(19.99, 'lunch'),
    sendWalletMessage(tab, chatId, 'transfer', 19.99, '午饭', null, 'lunch'),
  ])
  expect(await balance()).toBe(52_100 - 1999)
  const results = await Promise.allSettled([give(400, 'a'), give(400, 'b')])
  expect(results.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected'])
  expect(await balance()).toBe(52_100 - 1999 - 40_000)
})

test('a gift is received once and an expired one goes back', async () => {
  const page = await openPage()
  await call('POST /v1/wechat-wallet/open-card')
  const gift = () => call<{ messageId: string }>('POST /local/wallet/give', { amount: 8.88 })
  const receive = (messageId: string) => handleWalletMessage(page, chatId, 'red_packet', 'receive', messageId)

  const { messageId } = await gift()
  await receive(messageId)
  await receive(messageId)
  expect(await balance()).toBe(52_100 + 888)
  const one = await api().fetchMessageOne(userId, account, { messageId, conversationLocalId: chatId })
  expect(one?.metadata).toMatchObject({ walletAmount: 888, walletStatus: 'received' })

  const late = await gift()
  await call('POST /local/wallet/expire')
  await expect(receive(late.messageId)).rejects.toMatchObject({ code: 'wechat_wallet_envelope_expired' })
  expect(await balance()).toBe(52_100 + 888)
})

test('a sticker brings its facts, and only own words can be taken back', async () => {
  const page = await openPage()
  const { messageId } = await sendStickerMessage(page, chatId, 'bun-hi', 'bun')
  const [sticker] = await stored('你好呀')
  expect(sticker).toMatchObject({ id: messageId, metadata: { stickerPackTitle: '小面包', width: 240 } })
  const { messageId: theirs } = await call<{ messageId: string }>('POST /local/chat/say', { body: '嗯' })
  await expect(recallMessage(page, chatId, theirs)).rejects.toMatchObject({ code: 'wechat_recall_forbidden' })
  await recallMessage(page, chatId, String(messageId))
  expect((await stored('消息已撤回'))[0]).toMatchObject({ id: messageId, isRevoked: true })
})

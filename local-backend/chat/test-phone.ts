/*
 * Gives tests a signed-up user with a persona, a filled chat and a server that listens on a local
 * port. A ready phone comes from `signUp`, which starts the server, registers and keeps the token
 * and ids that later requests carry. Pages from `openPage` talk over the gateway's WebSocket,
 * while `call` and `api` use HTTP. `close` belongs at the very end, since it disconnects the
 * pages, stops the servers and deletes the current state directory.
 */
import fs from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import os from 'node:os'
import path from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { WebSocket } from 'ws'
import type { ChatContext } from '@/apps/chat/data/actions/context'
import { createChatApi } from '@/apps/chat/data/chat-api'
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { GatewayClient } from '@/core/gateway/gateway-client'
import { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { createLocalBackend, type LocalBackend } from '../server'

/** A user's phone and the whole server behind it, over real connections; for tests only. */
export class TestPhone {
  userId = ''
  /** The virtual account of the user's persona. */
  account = ''
  /** The chat with 林夏. */
  chatId = ''
  private token = ''
  private origin = ''
  /**
   * Servers left behind by `crashServer` stay in this list until `close` shuts them, while
   * `origin` points to the newest one.
   */
  private servers: { local: LocalBackend; http: Server }[] = []
  private clients: GatewayClient[] = []
  private stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'phone-'))

  static async signUp(): Promise<TestPhone> {
    const phone = new TestPhone()
    await phone.startServer()
    const given = { username: 'xiaoman', password: 'warm paper 1', deviceId: 'device' }
    const { accessToken, user } = await phone.call<{ accessToken: string; user: { id: string } }>(
      'POST /v1/auth/register',
      given,
    )
    // The token and user id must be set before the next calls, which send both.
    phone.token = accessToken
    phone.userId = user.id
    const { items: worldbooks } = await phone.call<{ items: { id: string }[] }>('GET /v1/worldbooks')
    const persona = await phone.call<{ virtualAccountId: string }>('POST /v1/character-editor/characters', {
      characterType: 'persona',
      displayName: '小满',
      worldbookId: worldbooks[0]?.id,
      structuredProfile: { gender: '女', age: '24' },
    })
    phone.account = persona.virtualAccountId
    const chat = await phone.call<{ conversationLocalId: string }>('POST /local/chat/fill', { count: 3 })
    phone.chatId = chat.conversationLocalId
    return phone
  }

  /** As if the server had died just now: another one goes on with what the file held. */
  async crashServer(): Promise<void> {
    // The old server isn't closed first, so whatever it might still write on closing stays out of
    // the copy. Pages opened earlier remain connected to it; only a page opened afterwards reaches
    // the new one.
    const remains = fs.mkdtempSync(path.join(os.tmpdir(), 'phone-'))
    fs.cpSync(this.stateDir, remains, { recursive: true })
    this.stateDir = remains
    await this.startServer()
  }

  fetch(address: string, init?: RequestInit): Promise<Response> {
    return fetch(`${this.origin}${address}`, init)
  }

  /**
   * The route is a method and a path with one space between them, as in 'GET /v1/worldbooks'. A
   * GET goes without a body, because `fetch` refuses one there. The status isn't looked at, so an
   * error's JSON comes back like any other answer.
   */
  async call<T>(route: string, body?: object): Promise<T> {
    const [method, address] = route.split(' ') as [string, string]
    const response = await this.fetch(address, {
      method,
      headers: { authorization: `Bearer ${this.token}` },
      body: method === 'GET' ? undefined : JSON.stringify({ userId: this.userId, ...body }),
    })
    return (await response.json()) as T
  }

  /** One open page with a connection of its own, as after a reload or in a second tab. */
  async openPage(): Promise<ChatContext> {
    const client = new GatewayClient({
      create(url) {
        const socket = new WebSocket(url)
        // In Node, `ws` delivers binary frames as Buffers unless told otherwise; this makes them
        // ArrayBuffers, as a browser can give them.
        socket.binaryType = 'arraybuffer'
        return socket
      },
    })
    this.clients.push(client)
    await client.connect(`${this.origin.replace('http', 'ws')}/v1/gateway/ws`, this.token, 'device')
    const signal = new SignalSubmitter(client, this.userId, 'device')
    signal.setVirtualAccountIdProvider(() => this.account)
    // Only `signal` is filled in, so an action that needs another part of the context finds it
    // undefined.
    return { signal } as unknown as ChatContext
  }

  /**
   * Built on each access, so it follows `origin` to the new port after a crash.
   */
  get api() {
    return createChatApi(this.origin, () => this.token)
  }

  async messages(): Promise<ChatMessage[]> {
    return (await this.api.fetchMessagePage(this.userId, this.chatId, this.account)).items
  }

  async message(messageId: string | undefined): Promise<ChatMessage | undefined> {
    return (await this.messages()).find(({ id }) => id === messageId)
  }

  close(): void {
    for (const client of this.clients) client.disconnect()
    for (const { local, http } of this.servers) {
      local.close()
      http.close()
    }
    fs.rmSync(this.stateDir, { recursive: true })
  }

  private async startServer(): Promise<void> {
    const local = createLocalBackend({ stateDir: this.stateDir, instant: true })
    const http = createServer(getRequestListener((request) => local.fetch(request)))
    http.on('upgrade', (request, socket, head) => local.upgrade(request, socket, head))
    // Port 0 lets the system pick a free port, which is known only once the server listens; hence
    // the wait before `origin` is set.
    await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve))
    this.origin = `http://127.0.0.1:${(http.address() as AddressInfo).port}`
    this.servers.push({ local, http })
  }
}

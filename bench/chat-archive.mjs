// How fast a chat opens from the archive of the device, by the number of messages it holds: the app's own
// code in a real browser against the local server. Prints both times and their ratio.
//   node --env-file=build/tools.env bench/chat-archive.mjs
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { chromium } from '@playwright/test'
import { createServer } from 'vite'

const SIZES = [100, 10_000]
const OPENINGS = 30

const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'bench-'))
process.env.LOCAL_STATE = stateDir
process.env.LOCAL_INSTANT = '1'
const server = await createServer({
  logLevel: 'silent',
  // Apart from the developer's own server, which may be running.
  cacheDir: path.join(stateDir, 'vite'),
  optimizeDeps: { include: ['idb'] },
  server: { port: 0, host: '127.0.0.1', watch: null },
})
await server.listen()
const origin = `http://127.0.0.1:${server.httpServer.address().port}`
const installed = '/usr/bin/chromium'
const browser = await chromium.launch(fs.existsSync(installed) ? { executablePath: installed } : {})

try {
  const pages = []
  for (const size of SIZES) pages.push(await readOnce(size))
  const openings = pages.map(() => [])
  // In turns, so that whatever else the machine does weighs on both alike.
  for (let i = 0; i < OPENINGS; i++) {
    for (const [at, page] of pages.entries())
      openings[at].push(await page.evaluate(() => globalThis.openChat()))
  }
  report('saved messages shown', openings, 'saved')
  report('newest page in the store and the archive', openings, 'fetched')
} finally {
  await browser.close()
  await server.close()
  fs.rmSync(stateDir, { recursive: true, force: true })
}

function report(label, openings, name) {
  const medians = openings.map((each) => {
    const times = each.map((opening) => opening[name]).sort((a, b) => a - b)
    return times[Math.floor(times.length / 2)]
  })
  const times = medians.map((ms, at) => `${SIZES[at]} messages ${ms.toFixed(1)} ms`).join(', ')
  console.log(`${label}: ${times}, ratio ${(medians[1] / medians[0]).toFixed(2)}`)
}

/** The page of a user with that many messages, all of them read once on this device before it was reloaded. */
async function readOnce(size) {
  const reader = await createReader(size)
  const page = await (await browser.newContext()).newPage()
  const blank = { contentType: 'text/html', body: '<title>bench</title>' }
  await page.route('**/bench', (route) => route.fulfill(blank))
  await page.goto(`${origin}/bench`)
  await page.evaluate(readWholeChat, reader)
  await page.reload()
  await page.evaluate(prepareOpening, reader)
  // The first opening pays for the database, whatever it holds.
  await page.evaluate(() => globalThis.openChat())
  return page
}

async function createReader(size) {
  const account = { username: `reader${size}`, password: 'warm paper 1', deviceId: 'bench' }
  const { accessToken: token, user } = await call('POST /v1/auth/register', account)
  const { items: worldbooks } = await call('GET /v1/worldbooks', undefined, token)
  const persona = await call(
    'POST /v1/character-editor/characters',
    {
      characterType: 'persona',
      displayName: '小满',
      worldbookId: worldbooks[0].id,
      structuredProfile: { gender: '女', age: '24' },
    },
    token,
  )
  const { conversationLocalId: chatId } = await call('POST /local/chat/fill', {
    userId: user.id,
    count: size,
  })
  return { token, userId: user.id, account: persona.virtualAccountId, chatId }
}

async function call(route, body, token = '') {
  const [method, address] = route.split(' ')
  const response = await fetch(`${origin}${address}`, {
    method,
    headers: { authorization: `Bearer ${token}` },
    body: body && JSON.stringify(body),
  })
  if (!response.ok) throw new Error(`${route}: ${await response.text()}`)
  return response.json()
}

/** Runs in the page. */
async function readWholeChat({ token, userId, account, chatId }) {
  const { createChatApp } = await import('/app/src/apps/chat/data/chat-app.ts')
  const { queueArchiveWrite } = await import('/app/src/apps/chat/data/archive/archive-marks.ts')
  const commandRouter = { register() {} }
  const deps = { signal: { userId }, commandRouter, httpBase: '', getAccessToken: () => token }
  const { store, api, actions } = createChatApp(deps)
  store.update({ conversationsVirtualAccountId: account })
  await actions.loadMessages(chatId)
  const messages = [...store.getState().messages[chatId]]
  for (let more = true; more;) {
    const [{ createdAt: beforeCreatedAt, messageOrder: beforeMessageOrder }] = messages
    const before = { beforeCreatedAt, beforeMessageOrder, limit: 200 }
    const { items, pageInfo } = await api.fetchMessagePage(userId, chatId, account, before)
    messages.unshift(...items)
    more = pageInfo.hasMoreOlder
  }
  actions.replaceMessagesForConversation(chatId, messages)
  await new Promise((resolve) => setTimeout(resolve, 100))
  await queueArchiveWrite(async () => undefined)
}

/** Runs in the page, which then has `openChat`. */
async function prepareOpening({ token, userId, account, chatId }) {
  const { createChatApp } = await import('/app/src/apps/chat/data/chat-app.ts')
  const { queueArchiveWrite } = await import('/app/src/apps/chat/data/archive/archive-marks.ts')
  const commandRouter = { register() {} }
  const deps = { signal: { userId }, commandRouter, httpBase: '', getAccessToken: () => token }
  const { store, actions } = createChatApp(deps)
  globalThis.openChat = async () => {
    store.update({ conversationsVirtualAccountId: account, messages: {}, messagePages: {} })
    const start = performance.now()
    const opening = actions.loadMessages(chatId)
    await actions.whenEnterTailReady(chatId)
    const saved = performance.now() - start
    if (!store.getState().messages[chatId]?.length) throw new Error('nothing was saved')
    await opening
    await queueArchiveWrite(async () => undefined)
    const fetched = performance.now() - start
    // Past the moment in which the archive writes what has just come in.
    await new Promise((resolve) => setTimeout(resolve, 60))
    await queueArchiveWrite(async () => undefined)
    return { saved, fetched }
  }
}

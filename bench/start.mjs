// How long the phone takes from its address to the chat list, beside an empty page of the same framework: the
// built app on a phone's terms, once with an empty cache and once more. Ends with an error past its limits.
//   node --env-file=build/tools.env bench/start.mjs [folder of a build]
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'

const ROUNDS = 7
const CPU_SLOWDOWN = 4
const SERVER_MS = 100
/**
 * `first` and `later` cap the phone's median divided by the empty page's: 900 ms beside 300 ms is
 * a ratio of 3.0, which still passes for `later`, as only a greater value is a complaint.
 * `scripts` is a count of files, `scriptKb` their compressed size in thousands of bytes.
 */
const LIMITS = { first: 5, later: 3, scripts: 60, scriptKb: 170 }
/**
 * Marks the one console line that carries the result: `watchFor` puts it in front of the JSON, and
 * `start` finds the line by it and cuts it off before parsing.
 */
const TELLS = 'standing: '
const APP_INFO = { platform: 'android', nativeAppVersion: '1.10.8', nativeAppBuildNumber: '190003' }

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'bench-start-'))
const phoneFolder = process.argv[2] ? path.resolve(process.argv[2]) : path.join(folder, 'phone')
const emptyFolder = path.join(folder, 'empty')
process.env.LOCAL_STATE = path.join(folder, 'state')

if (!process.argv[2]) await build({ logLevel: 'error', build: { outDir: phoneFolder } })
await buildEmptyPage()
const servers = [await serve(phoneFolder), await serve(emptyFolder)]
const [phone, empty] = servers.map(({ httpServer }) => `http://localhost:${httpServer.address().port}`)
const installed = '/usr/bin/chromium'
const browser = await chromium.launch(fs.existsSync(installed) ? { executablePath: installed } : {})

try {
  const user = await signUp()
  const starts = { empty: [], phone: [] }
  // In turns, so that whatever else the machine does weighs on both alike.
  for (let round = 0; round < ROUNDS; round++) {
    starts.empty.push(await startTwice(empty, 'main'))
    starts.phone.push(await startTwice(phone, '.conversation-row', user))
  }
  // Setting the code instead of calling `process.exit` lets the `finally` block close the browser
  // and servers and remove the folder first.
  process.exitCode = report(starts) ? 0 : 1
} finally {
  await browser.close()
  for (const server of servers) await server.close()
  fs.rmSync(folder, { recursive: true, force: true })
}

async function buildEmptyPage() {
  const source = path.join(folder, 'source')
  fs.mkdirSync(source)
  // The source lies outside the project, so without this link the build could not resolve the bare
  // import of `vue`.
  fs.symlinkSync(path.resolve('node_modules'), path.join(source, 'node_modules'))
  fs.writeFileSync(
    path.join(source, 'index.html'),
    '<head></head><div id="app"></div><script type="module" src="./main.js"></script>',
  )
  fs.writeFileSync(path.join(source, 'Empty.vue'), '<template><main>empty</main></template>')
  fs.writeFileSync(
    path.join(source, 'main.js'),
    `import { createApp } from 'vue'\nimport Empty from './Empty.vue'\ncreateApp(Empty).mount('#app')`,
  )
  // `configFile: false` keeps the project's own plugins out of the yardstick. The base has to stay
  // `/app/`, because `start` opens that path and `watchFor` counts scripts below it.
  await build({
    root: source,
    configFile: false,
    base: '/app/',
    logLevel: 'error',
    plugins: [vue()],
    build: { outDir: emptyFolder },
  })
}

function serve(outDir) {
  // Port 0 lets the system pick a free one, so the addresses can be read only once the servers
  // listen. The project's config applies here, unlike in the build of the empty page.
  return preview({ logLevel: 'error', build: { outDir }, preview: { port: 0, host: 'localhost' } })
}

/**
 * One account serves all rounds. Its session is returned as the string that `watchFor` puts into
 * the storage of each new context, so no measured start includes a registration.
 */
async function signUp() {
  const account = { username: 'starter', password: 'warm paper 1', deviceId: 'bench' }
  const { accessToken, user } = await post('/v1/auth/register', account)
  const world = await post('/v1/worldbooks', { name: '日常' }, accessToken)
  await post(
    '/v1/characters',
    {
      characterType: 'persona',
      displayName: '小满',
      worldbookId: world.id,
      structuredProfile: { gender: '女' },
    },
    accessToken,
  )
  return JSON.stringify({ accessToken, userId: user.id })
}

async function post(route, body, token = '') {
  const headers = { authorization: `Bearer ${token}` }
  const response = await fetch(`${phone}${route}`, { method: 'POST', headers, body: JSON.stringify(body) })
  if (!response.ok) throw new Error(`${route}: ${await response.text()}`)
  return response.json()
}

/** On a device that has never seen the page, and again on the same one. */
async function startTwice(origin, landmark, session = '') {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'zh-CN' })
  // Runs in every new document of the context before the page's own scripts, so the session is in
  // place when the app looks for it. The function is sent to the browser as text and cannot see
  // this module's constants, hence the argument.
  await context.addInitScript(watchFor, { landmark, session, appInfo: APP_INFO, tells: TELLS })
  // Both starts share the context, and with it the cache and storage that the first one fills; a
  // new context begins without either.
  const first = await start(context, origin)
  const later = await start(context, origin)
  await context.close()
  return { first, later }
}

async function start(context, origin) {
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
  await devtools.send('Network.enable')
  // Adds the delay to each request but leaves the throughput unlimited (-1), so what costs time
  // here is the number of round trips rather than the size of files.
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: SERVER_MS,
    downloadThroughput: -1,
    uploadThroughput: -1,
  })
  // The phone around the page is there before it and costs nothing.
  await devtools.send('Fetch.enable', { patterns: [{ urlPattern: '*/local-shell/phone.js' }] })
  // A request that matches the pattern stays paused until it is answered, so without this handler
  // the script would never arrive.
  devtools.on('Fetch.requestPaused', ({ requestId }) =>
    devtools.send('Fetch.fulfillRequest', { requestId, responseCode: 200, body: '' }),
  )
  const calls = []
  // A call is noted as method, path with query, and body if there is one. Two calls count as the
  // same only if all of these agree, so posts to one route with different bodies are not doubled.
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url())
    if (!pathname.startsWith('/v1/')) return
    calls.push([request.method(), pathname + search, request.postData()].filter(Boolean).join(' '))
  })
  // The page tells by itself: asking it would cost time on its slowed processor.
  const told = page.waitForEvent('console', {
    predicate: (line) => line.text().startsWith(TELLS),
    timeout: 60_000,
  })
  // The wait for the console line has begun before this, since the landmark may appear before
  // `goto` returns.
  await page.goto(`${origin}/app/`)
  const result = JSON.parse((await told).text().slice(TELLS.length))
  // Calls that come a moment later would be doubled ones as well.
  await page.waitForTimeout(1500)
  await page.close()
  return { ...result, calls }
}

/** Runs in the page: notes when the landmark is on the screen, and what was loaded for it. */
function watchFor({ landmark, session, appInfo, tells }) {
  globalThis.__VELMORA_NATIVE_APP_INFO__ = appInfo
  if (session) localStorage.setItem('corvane_auth_v1', session)
  const look = () => {
    // An element that is missing or not displayed has no client rects, so the look is repeated at
    // the next frame. `performance.now()` counts from the start of the navigation, which makes
    // `ms` the whole way to the landmark.
    if (!document.querySelector(landmark)?.getClientRects().length) return requestAnimationFrame(look)
    const scripts = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
    const paths = scripts.map(({ name }) => new URL(name).pathname)
    const ms = performance.now()
    console.info(tells + JSON.stringify({ ms, scripts: paths.filter((path) => path.startsWith('/app/')) }))
  }
  requestAnimationFrame(look)
}

function report({ empty: blank, phone: full }) {
  // With seven rounds `ROUNDS >> 1` is 3, the fourth of the sorted times. An even number of rounds
  // would give the upper of the two middle ones.
  const median = (starts, which) => starts.map((each) => each[which].ms).sort((a, b) => a - b)[ROUNDS >> 1]
  const complaints = []
  for (const which of ['first', 'later']) {
    const ratio = median(full, which) / median(blank, which)
    const times = `chat list ${median(full, which).toFixed()} ms, empty page ${median(blank, which).toFixed()} ms`
    console.log(`${which} start: ${times}, ratio ${ratio.toFixed(1)} (at most ${LIMITS[which]})`)
    if (ratio > LIMITS[which]) complaints.push(`the ${which} start takes too long`)
  }
  // The listed scripts and calls come from the first round alone, while doubled calls are sought
  // in all rounds below.
  const { scripts, calls } = full[0].first
  console.log(`before the chat list: ${scripts.length} scripts`)
  if (scripts.length > LIMITS.scripts) complaints.push('too many scripts')
  const kb = homeScreenScripts().reduce((sum, file) => sum + compressedKb(file), 0)
  console.log(`before the home screen: ${kb.toFixed()} kB of script, compressed (at most ${LIMITS.scriptKb})`)
  if (kb > LIMITS.scriptKb) complaints.push('too much script')

  const all = full.flatMap(({ first, later }) => [first.calls, later.calls])
  // Compares calls within one start only, so a call made at both the first and the later start is
  // not doubled. In a list a, b, a the last one is found, as its first index is 0 and not 2.
  const twice = new Set(all.flatMap((made) => made.filter((call, at) => made.indexOf(call) !== at)))
  console.log(`calls at the first start: ${calls.length}, made twice: ${[...twice].join(', ') || 'none'}`)
  if (twice.size) complaints.push('calls are made twice')
  if (process.env.BENCH_DETAILS) console.log([...calls, ...scripts].join('\n'))
  if (complaints.length) console.error(complaints.join('; '))
  return !complaints.length
}

/** What the page itself asks for; the links to the first page behind it are of another kind. */
function homeScreenScripts() {
  const page = fs.readFileSync(path.join(phoneFolder, 'index.html'), 'utf8')
  // Captures the path after `/app/`, which is also the path inside the build's folder. The set
  // keeps a file that is named twice from being weighed twice.
  const files = page.matchAll(/<(?:link rel="modulepreload"|script type="module")[^>]*"\/app\/([^"]+\.js)"/g)
  return [...new Set([...files].map(([, file]) => file))]
}

function compressedKb(file) {
  return gzipSync(fs.readFileSync(path.join(phoneFolder, file))).length / 1000
}

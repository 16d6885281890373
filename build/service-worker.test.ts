/*
 * Runs the real service worker script in a bare context and checks what it does with pushes and
 * taps. The fake `self` keeps the listeners the script registers, so a test can fire an event by
 * its type and then look at the mocks for notifications and windows. A fresh worker is started for
 * each situation.
 */
import { readFileSync } from 'node:fs'
import { runInNewContext } from 'node:vm'
import { expect, it, vi } from 'vitest'

const script = readFileSync('public/sw.js', 'utf8')

function startWorker(pages: object[] = []) {
  const listeners: Record<string, (event: object) => void> = {}
  const self = {
    addEventListener: (type: string, listener: (event: object) => void) => (listeners[type] = listener),
    registration: { showNotification: vi.fn() },
    clients: { matchAll: async () => pages, openWindow: vi.fn() },
  }
  runInNewContext(script, { self })
  // Keeps the promise the worker hands to `waitUntil` and awaits it, so that expectations run
  // after the worker's asynchronous work is done.
  async function send(type: string, event: object): Promise<void> {
    let work: unknown
    listeners[type]!({ ...event, waitUntil: (promise: unknown) => (work = promise) })
    await work
  }
  return {
    shown: self.registration.showNotification,
    opened: self.clients.openWindow,
    // The text is parsed when the worker calls `json()`, so 'hello' throws inside the worker, as a
    // malformed push would.
    push: (text: string) => send('push', { data: { json: () => JSON.parse(text) } }),
    tap: (data?: object) => send('notificationclick', { notification: { data, close: () => {} } }),
  }
}

it('shows a message, whatever it lacks, and ignores what is none', async () => {
  const worker = startWorker()
  await worker.push('hello')
  expect(worker.shown).not.toHaveBeenCalled()
  await worker.push('{}')
  expect(worker.shown).toHaveBeenLastCalledWith('Corvane', { body: '' })
  await worker.push('{"title":"安娜","body":"在吗","tag":"chat","notificationId":"42"}')
  expect(worker.shown).toHaveBeenLastCalledWith('安娜', {
    body: '在吗',
    tag: 'chat',
    renotify: true,
    data: { notificationId: '42' },
  })
})

it('leads a tap into the open app, or opens it', async () => {
  const page = { url: 'https://phone.test/app/?appId=x', focus: vi.fn(), postMessage: vi.fn() }
  const open = startWorker([{ url: 'https://phone.test/about', focus: vi.fn() }, page])
  await open.tap()
  expect(page.postMessage).not.toHaveBeenCalled()
  // The id reaches an open page as it came, spaces included, whereas the address for a new window
  // below has it trimmed and encoded: ' 4/2 ' becomes 4%2F2.
  await open.tap({ notificationId: ' 42 ' })
  expect(page.postMessage).toHaveBeenCalledWith({ type: 'push.navigate', notificationId: ' 42 ' })
  expect(page.focus).toHaveBeenCalledTimes(2)
  expect(open.opened).not.toHaveBeenCalled()

  const closed = startWorker()
  await closed.tap({ notificationId: ' 4/2 ' })
  expect(closed.opened).toHaveBeenLastCalledWith('/app/#notificationId=4%2F2')
  await closed.tap()
  expect(closed.opened).toHaveBeenLastCalledWith('/app/')
})

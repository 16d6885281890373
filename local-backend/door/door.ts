import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import type { Hono } from 'hono'

const read = (name: string) => readFile(resolve('local-backend/door', name), 'utf8')

/** A page for developers: be somebody new, open any page, let calls go wrong. */
export function openDoor(control: Hono): void {
  control.get('/door', async (context) => context.html(await read('door.html')))
  control.get('/door.js', async (context) =>
    context.body(await read('page.js'), 200, { 'Content-Type': 'text/javascript' }),
  )
}

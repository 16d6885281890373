/*
 * Starts a complete local backend on a throwaway state directory and registers accounts on it
 * through its own HTTP routes. startLocalServer has to be called while a test is running, because
 * onTestFinished ties the clean-up to that test. signUp then gives back an ask function that
 * carries the new account's token, with helpers for personas and signals built on it.
 */
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { onTestFinished } from 'vitest'
import { createLocalBackend, type LocalBackend } from './server'

const PASSWORD = 'warm paper 1'

/** The whole server with a state of its own, gone when the test has ended; for tests only. */
export function startLocalServer({ instant = true } = {}): LocalBackend {
  const stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'server-'))
  const local = createLocalBackend({ stateDir, instant })
  onTestFinished(() => {
    // The server stops before its directory goes, so that it does not work on files that have
    // vanished.
    local.close()
    fs.rmSync(stateDir, { recursive: true })
  })
  return local
}

/** Somebody new on that server. */
export async function signUp(local: LocalBackend, username = 'anna') {
  // Empty during registration. ask reads it at each call, so the assignment further down
  // authenticates the later requests.
  let token = ''
  /** A route is written as "GET /v1/me". */
  async function ask<T = Record<string, unknown>>(route: string, body?: object, account = ''): Promise<T> {
    const [method, address] = route.split(' ')
    const headers = { authorization: `Bearer ${token}`, 'x-virtual-account-id': account }
    const init = { method, headers, body: body && JSON.stringify(body) }
    const answer = await local.fetch(new Request(`http://phone.test${address}`, init))
    // An answer that is not JSON gives its status number instead. A refused request does not throw
    // here: the test gets the error body to look at.
    return (await answer.json().catch(() => answer.status)) as T
  }
  const admitted = await ask<{ accessToken: string; user: { id: string } }>('POST /v1/auth/register', {
    username,
    password: PASSWORD,
    deviceId: username,
  })
  token = admitted.accessToken
  const userId = admitted.user.id
  const { items: worlds } = await ask<{ items: { id: string }[] }>('GET /v1/worldbooks')

  return {
    userId,
    token,
    ask,
    worldbookId: worlds[0]?.id,
    /** The new persona's virtual account. */
    async addPersona(displayName = '小满'): Promise<string> {
      const persona = await ask<{ virtualAccountId: string }>('POST /v1/character-editor/characters', {
        characterType: 'persona',
        displayName,
        worldbookId: worlds[0]?.id,
        structuredProfile: { gender: '女', age: '24' },
      })
      return persona.virtualAccountId
    },
    signal<T = Record<string, unknown>>(
      kind: string,
      payload: object,
      given: { id?: string; account?: string } = {},
    ) {
      // One id serves the signal and its envelope; a test that passes the same id twice repeats a
      // signal.
      const { id: clientEventId = crypto.randomUUID(), account } = given
      const envelope = { userId, clientEventId, kind, virtualAccountId: account, payload }
      return ask<T>('POST /v1/gateway/signal', { id: clientEventId, envelope })
    },
  }
}

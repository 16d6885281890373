/*
 * Checks the requests that ThemesApi sends and how it treats the answers, with fetch replaced by a
 * stub. Ids must be encoded, a content type goes along only with a body, and a failure must name
 * its request.
 */
import { expect, test, vi } from 'vitest'
import { ThemesApi } from './themes-api'

const api = new ThemesApi('https://api.example')

/**
 * Returns a function that looks at the latest call when it is run, so one stub serves several
 * requests in turn.
 */
function answer(body: string | null, status = 200) {
  const fetch = vi.fn(async (_url: string, _options: RequestInit) => new Response(body, { status }))
  vi.stubGlobal('fetch', fetch)
  return () => {
    const [url, { method, headers }] = fetch.mock.lastCall!
    return [
      method,
      url.replace('https://api.example/v1/themes/', ''),
      new Headers(headers).get('content-type'),
    ]
  }
}

test('requests name their record safely and carry a type only with a body', async () => {
  const sent = answer('{}')
  await api.getPreset('a/b c', 't')
  expect(sent()).toEqual(['GET', 'presets/a%2Fb%20c', null])
  await api.shareBeautyPackage('t', '1')
  expect(sent()).toEqual(['POST', 'beauty-packages/1/share', null])
  await api.clonePreset('1', 't', '我的')
  expect(sent()).toEqual(['POST', 'presets/1/clone', 'application/json'])
  await api.getScopedBackgroundPreference('t', 'wechat.conversation', 'c', 'conversation', 'id&1')
  expect(sent()[1]).toBe(
    'scoped-background-preferences/wechat.conversation?characterId=c&scopeType=conversation&scopeId=id%261',
  )
})

test('an empty answer is nothing, a refusal tells what was asked', async () => {
  // The body must be null here, because a Response with status 204 refuses any other.
  answer(null, 204)
  expect(await api.deletePreset('1', 't')).toBeUndefined()
  answer('{"gone":true}')
  expect(await api.deletePreset('1', 't')).toEqual({ gone: true })
  answer('', 500)
  // The message ends in a space because the text of the answer, which comes last, is empty.
  await expect(api.listSlots('t')).rejects.toThrow(/^GET \/v1\/themes\/slots failed: 500 $/)
})

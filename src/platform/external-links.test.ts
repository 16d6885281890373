/*
 * Checks which links are handed to a fake phone or to a stubbed browser window, what is answered
 * when either refuses, and how asset paths are normalised.
 */
import { expect, test, vi } from 'vitest'
import { openExternalUrl } from './external-links'
import { absoluteAssetPath, brandIconUrl } from './operator-info'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

test('a phone opens https links only, without the blanks around them', async () => {
  const open = vi.fn(async () => undefined)
  phone.become('android', { OpenExternalUrl: { open } })
  expect(await openExternalUrl(' HTTPS://a.test/x ')).toBe(true)
  expect(await openExternalUrl('http://a.test/x')).toBe(false)
  expect(await openExternalUrl('javascript:alert(1)')).toBe(false)
  // One call in all: the refused addresses never reached the plugin. The blanks are gone, but the
  // capitals of the scheme stay as written.
  expect(open.mock.calls).toEqual([[{ url: 'HTTPS://a.test/x' }]])
  open.mockRejectedValue(new Error('no browser'))
  expect(await openExternalUrl('https://a.test')).toBe(false)
  // Without the plugin an Android shell answers false and doesn't fall back to a browser window.
  phone.become('android')
  expect(await openExternalUrl('https://a.test')).toBe(false)
})

test('a browser’s new window loses its tie to the page, and a refused one is no success', async () => {
  phone.become('web')
  const page = document.implementation.createHTMLDocument()
  // The opener starts as the real window, so the null below proves that it was cut. The detached
  // document takes the link, which can then be inspected.
  const opened = { opener: window, document: page }
  const open = vi.spyOn(window, 'open').mockReturnValue(opened as never)
  expect(await openExternalUrl('https://a.test/x')).toBe(true)
  expect(opened.opener).toBe(null)
  expect(page.querySelector('a')).toMatchObject({ href: 'https://a.test/x', referrerPolicy: 'no-referrer' })
  open.mockReturnValue(null)
  expect(await openExternalUrl('https://a.test/x')).toBe(false)
})

test('asset paths begin with one slash', () => {
  expect(brandIconUrl()).toBe('/brand-icon.png')
  // Leading slashes shrink to one, a full https address is left as it is, and a blank path gives
  // an empty string.
  expect(['//a.png', ' a.png ', 'HTTPS://x/a.png', ' '].map(absoluteAssetPath)).toEqual([
    '/a.png',
    '/a.png',
    'HTTPS://x/a.png',
    '',
  ])
})

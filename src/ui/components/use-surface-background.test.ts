/*
 * Mounts a page whose decoding is settled by hand, so that a test decides when a picture finishes
 * and whether it succeeds. One helper changes the url, one answers the pending decode, and one
 * gives the url in view or null.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useSurfaceBackground } from './use-surface-background'
import type { SurfaceBackground } from './use-surface-background'

function openPage(url: string, decoded: string[] = []) {
  const known = new Set(decoded)
  // Keeps the resolver of each decode under its url; settling a url that was never sent to decode
  // throws.
  const waiting = new Map<string, (decoded: boolean) => void>()
  let layer!: SurfaceBackground
  const page = mount(
    {
      props: { url: { type: String, required: true } },
      setup: (props: { url: string }) => {
        layer = useSurfaceBackground(() => props.url, {
          isDecoded: (image) => known.has(image),
          markDecoded: (image) => known.add(image),
          forget: (image) => known.delete(image),
          decode: (image) => new Promise((resolve) => waiting.set(image, resolve)),
        })
        return () => null
      },
    },
    { props: { url } },
  )
  return {
    shown: () => (layer.isVisible.value ? layer.shownUrl.value : null),
    ask: (next: string) => page.setProps({ url: next }),
    settle: async (image: string, ok = true) => {
      waiting.get(image)!(ok)
      await page.vm.$nextTick()
    },
  }
}

test('the old wallpaper stays until the new one is decoded', async () => {
  const { shown, ask, settle } = openPage('a', ['a'])
  expect(shown()).toBe('a')
  // The spaces are trimmed before decoding, so the decode waits under 'b'.
  await ask(' b ')
  expect(shown()).toBe('a')
  await settle('b')
  expect(shown()).toBe('b')
  await ask('broken')
  await settle('broken', false)
  expect(shown()).toBe('b')
  await ask('')
  expect(shown()).toBeNull()
  // Showing 'b' has marked it as decoded, so it returns without another settle.
  await ask('b')
  expect(shown()).toBe('b')
})

test('a late picture changes nothing after the choice has gone back', async () => {
  const { shown, ask, settle } = openPage('a')
  expect(shown()).toBeNull()
  await settle('a')
  await ask('b')
  // 'a' is already decoded and takes effect at once, which makes the pending answer for 'b' stale.
  await ask('a')
  await settle('b')
  expect(shown()).toBe('a')
})

/*
 * Checks theme choice, the stored night preference, domes and shadows by quality tier, tag styles,
 * and how the height tag rolls, fades, centres and resizes. No real canvas is needed: a fake 2D
 * context logs each filled text in `written`, and the tests read words and positions from there.
 * Fake timers drive the clock, so a test can stop exactly halfway through a roll or fade.
 */
import { Group, PerspectiveCamera, Vector3 } from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { initQuality } from '@/pose/composer/quality/quality'
import { qualityPreset } from '@/pose/composer/quality/quality-profiles'
import { addDezazDayLights, addDezazNightLights } from './lights/dezaz-lights'
import { fitKeyShadow } from './lights/key-shadow'
import { buildStageBackdrop } from './sky/stage-backdrop'
import { readDezazNightPreference, resolveStageTheme, writeDezazNightPreference } from './stage-theme'
import { tagStyle } from './tags/height-tag-drawing'
import { HeightTagSprite } from './tags/height-tag-sprite'

/**
 * Holds one `text x y` line for each filled text of the latest drawing. `words` cuts at the first
 * space, so it suits only texts without one.
 */
const written: string[] = []
const words = () => written.map((line) => line.split(' ')[0])

beforeEach(() => {
  // The tag takes its start times from `performance.now()`, which has to move together with
  // `advanceTimersByTime`.
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => undefined)
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (this: HTMLCanvasElement) {
    const known: Record<string, unknown> = {
      canvas: this,
      // Every character is 40 wide in any font, which lets positions be worked out by hand.
      measureText: (text: string) => ({ width: 40 * text.length }),
      clearRect: () => written.splice(0),
      fillText: (text: string, x: number, y: number) => written.push(`${text} ${x} ${y}`),
    }
    // Methods not listed do nothing. Properties that the drawing code sets land on `known` and can
    // be read back.
    return new Proxy(known, { get: (all, name: string) => all[name] ?? (() => undefined) }) as never
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  localStorage.clear()
})

test('the theme comes from true flags only, and only dezaz knows a night', () => {
  expect(resolveStageTheme({ __LEGACY_THEME__: 'true' })).toBe('dezaz')
  expect(resolveStageTheme({ __LEGACY_THEME__: true, __FILM_THEME__: true })).toBe('legacy')
  expect(resolveStageTheme({ __FILM_THEME__: true })).toBe('film')
  writeDezazNightPreference(true)
  expect([readDezazNightPreference('dezaz'), readDezazNightPreference('film')]).toEqual([true, false])
  const full = () => {
    throw new Error('full')
  }
  // Every call throws, so the write must swallow the error and the read must fall back to day.
  const broken = { getItem: full, setItem: full, removeItem: full }
  writeDezazNightPreference(true, broken)
  expect(readDezazNightPreference('dezaz', broken)).toBe(false)
})

test('domes and shadows follow the tier', () => {
  initQuality('low')
  const segments = (theme: 'legacy' | 'dezaz') => {
    const { widthSegments, heightSegments } = buildStageBackdrop(theme).geometry.parameters
    return [widthSegments, heightSegments]
  }
  expect([segments('legacy'), segments('dezaz')]).toEqual([
    [24, 14],
    [24, 16],
  ])
  initQuality('high')
  const { key } = addDezazDayLights(new Group())
  const night = addDezazNightLights(new Group())
  expect([key.castShadow, night.key.castShadow, night.group.visible]).toEqual([true, false, false])
  expect([key.shadow.mapSize.x, key.shadow.radius]).toEqual([2048, 3])
  fitKeyShadow(key, qualityPreset('medium'))
  expect([key.shadow.mapSize.x, key.shadow.radius]).toEqual([1024, 1])
  // The high tier gave the dezaz key a radius of 3 above; for legacy the same tier gives 1.
  fitKeyShadow(key, qualityPreset('high'), 'legacy')
  expect(key.shadow.radius).toBe(1)
})

test('the night style wins under a parasol', () => {
  // `toBe` compares identity, which works because `tagStyle` returns shared constants.
  expect(tagStyle('dezaz', true, true)).toBe(tagStyle('dezaz', true, false))
  expect(tagStyle('dezaz', false, true)).not.toBe(tagStyle('dezaz', false, false))
  expect(tagStyle('film', true, false)).toBe(tagStyle('legacy', false, true))
})

/** A tag at 172 cm, and a way to let time pass for it. */
function shownTag() {
  const tag = new HeightTagSprite('小满')
  tag.setValue(172.4, false)
  const camera = new PerspectiveCamera(36, 1)
  camera.position.z = 5
  const pass = (ms: number) => {
    vi.advanceTimersByTime(ms)
    tag.update(performance.now(), new Vector3(), camera, 2_000)
  }
  return { tag, pass }
}

test('a new height rolls in, and a newer one is where the roll ends', () => {
  const { tag, pass } = shownTag()
  expect(words()).toEqual(['小满', '172', 'cm'])
  // The same rounded number starts no roll.
  tag.setValue(172)
  expect(tag.rolling).toBe(false)
  tag.setValue(174)
  expect(words()).toEqual(['小满', '172', '174', 'cm'])
  // Half of the 280 ms roll. The value set next changes only where it ends, so another 140 ms
  // finish it.
  pass(140)
  tag.setValue(172.6)
  expect([tag.rolling, tag.value, tag.target]).toEqual([true, 172, 173])
  pass(140)
  expect([tag.rolling, tag.value]).toEqual([false, 173])
})

test('sections are centred together, and may both be gone', () => {
  const { tag } = shownTag()
  tag.setSections(false, true)
  // Three digits take 120, the gap 8 and `cm` 80, together 208. The block starts at (640 - 208) /
  // 2 = 216, which puts the digits' centre at 276 and the unit at 344.
  expect(written).toEqual(['172 276 75', 'cm 344 83'])
  tag.setSections(false, false)
  expect(written).toEqual([])
})

test('a tag fades before it hides', () => {
  const { tag, pass } = shownTag()
  tag.setVisible(false)
  pass(80)
  expect(tag.sprite.visible).toBe(true)
  // Halfway through the fade the easing has covered 0.875 of the way from 1 to 0.
  expect(tag.material.opacity).toBeCloseTo(0.125)
  pass(80)
  expect([tag.sprite.visible, tag.material.opacity]).toEqual([false, 0])
  // Hiding a tag that is already clear must not bring it back for another fade.
  tag.setVisible(false)
  expect(tag.sprite.visible).toBe(false)
})

test('its canvas is as sharp as the screen, and changes only when it must', () => {
  const { tag } = shownTag()
  const freed = vi.fn<() => void>()
  tag.texture.addEventListener('dispose', freed)
  // At 150 pixels the canvas fits exactly; at 107 it is 1.95 quarter-octave steps too sharp, still
  // below the limit of 2.
  for (const height of [150, 107]) tag.fitResolution(height)
  expect([tag.resolution, freed.mock.calls.length]).toEqual([1, 0])
  // One pixel too many takes the next step up: 2 ** 0.25 = 1.189, so 640 by 150 becomes 761 by
  // 178.
  tag.fitResolution(151)
  expect([tag.canvas.width, tag.canvas.height, freed.mock.calls.length]).toEqual([761, 178, 1])
  tag.fitResolution(0)
  expect(tag.canvas.height).toBeGreaterThan(0)
})

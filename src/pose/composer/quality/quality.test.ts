/*
 * Checks how the first tier is chosen from device signs, host or address, which later changes get
 * through and who hears of them, and what the WebGL notice does to the page. Every test gets a
 * fresh detached div as quality root and fake timers, so the probe's seconds pass at once. The
 * tier itself is module state that outlasts a test, so tests that depend on it call `initQuality`
 * first.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { classifyDevice, type DeviceSigns } from './classify-device'
import { startFpsProbe } from './fps-probe'
import { lookFromAddress } from './look-from-address'
import {
  getQualitySource,
  getQualityTier,
  initQuality,
  isQualityForced,
  onQualityChange,
  setQualityTier,
} from './quality'
import { setQualityRoot } from './quality-root'
import { showWebGLMessage } from './web-gl-message'

let root: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  // Keeps the log quiet and turns both methods into spies; the listener test counts the calls to
  // `console.error`.
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => undefined)
  root = document.createElement('div')
  setQualityRoot(root)
})
afterEach(() => {
  setQualityRoot(null)
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * The base for each row below, which overrides only the signs it names: the row with 4 for memory
 * still runs with eight cores.
 */
const strong: DeviceSigns = { ua: '', cores: 8, memory: 8, saveData: false }

test.each<[string, string, Partial<DeviceSigns>, string, string[]]>([
  ['nothing known', '', { cores: 0, memory: 0 }, 'high', ['capable-device']],
  ['an Apple chip without its name', 'Apple GPU', {}, 'high', ['capable-device']],
  ['an old Apple chip', 'Apple A10 GPU', {}, 'low', ['old-gpu:Apple A10 GPU']],
  ['an old Adreno', 'Adreno (TM) 530', {}, 'low', ['old-gpu:Adreno (TM) 530']],
  ['a newer Adreno', 'Adreno (TM) 730', {}, 'high', ['capable-device']],
  ['modest memory', '', { memory: 4 }, 'medium', ['deviceMemory=4']],
  ['drawn by software', 'SwiftShader', {}, 'medium', ['software-renderer:SwiftShader']],
  [
    'software on two cores',
    'llvmpipe',
    { cores: 2 },
    'low',
    ['software-renderer:llvmpipe', 'hardwareConcurrency=2'],
  ],
  [
    'an old iPhone',
    'Apple GPU',
    { ua: 'iPhone; CPU iPhone OS 12_5 like Mac OS X', cores: 2, memory: 0 },
    'low',
    ['old-iphone:ios12:cores2', 'hardwareConcurrency=2'],
  ],
  ['an old Android', '', { ua: 'Linux; Android 8.1', memory: 3 }, 'low', ['old-android']],
])('%s', (_, renderer, signs, tier, reasons) => {
  const device = classifyDevice({ renderer, vendor: '', webgl2: true }, { ...strong, ...signs })
  expect(device).toMatchObject({ tier, reasons })
})

// The short `qualityLow` beats `quality=high`, a tier name is read in any case, and `legacyTheme`
// beats `film`. A name that is no tier gives null, which lets the device decide.
test.each([
  ['?qualityLow&quality=high', 'dezaz', 'low'],
  ['?quality=MEDIUM&film', 'film', 'medium'],
  ['?quality=best&film&legacyTheme', 'legacy', null],
])('an address asks for a look: %s', (search, theme, tier) => {
  expect(lookFromAddress(search)).toEqual({ theme, tier })
})

describe('the tier', () => {
  test("is the host's, marks the page and refuses a name that isn't one", () => {
    // Stands for a mark left on the page itself; marking the root has to take it away.
    document.documentElement.classList.add('quality-low')
    // Only `undefined` means that the host made no choice, so null is refused like any other
    // unknown value.
    expect(() => initQuality(null)).toThrow('[quality] unknown host tier: null')
    initQuality('medium')
    expect([getQualitySource(), isQualityForced()]).toEqual(['host', true])
    expect([root.className, root.dataset.quality]).toEqual(['quality-medium', 'medium'])
    expect(document.documentElement.classList.contains('quality-low')).toBe(false)
    // The host's tier is forced, so the probe doesn't start and there is nothing to hand back.
    expect(startFpsProbe(() => [])).toBeUndefined()
  })

  test('tells everybody of a change, though one of them fails', () => {
    initQuality('high')
    const told: string[] = []
    const stop = [
      onQualityChange(() => {
        throw new Error('gone')
      }),
      onQualityChange((profile, source) => told.push(`${profile.tier} ${source}`)),
    ]
    // Of these five calls two get through. The first repeats the tier, `best` is no tier, `init`
    // passes although the tier is the same, `medium` is a real change, and the probe may not climb
    // back to `high`. The throwing listener is therefore logged twice, and the one after it still
    // hears both. The later `low` reaches nobody, since both have stopped listening.
    setQualityTier('high')
    setQualityTier('best')
    setQualityTier('high', 'init')
    setQualityTier('medium')
    setQualityTier('high', 'fps-probe:60.0')
    stop.forEach((end) => end())
    setQualityTier('low')
    expect(told).toEqual(['high init', 'medium api'])
    expect(console.error).toHaveBeenCalledTimes(2)
  })
})

// In the first row ten gaps take 90 + 9 × 57.3 = 605.7 ms, which is about 16.5 frames a second.
// Even gaps of 60 ms give nearly the same rate and yet keep the tier, so the average alone doesn't
// decide.
test.each([
  ['slow throughout', (index: number) => (index % 10 === 0 ? 90 : 57.3), 'medium', 'fps-probe:16.5'],
  ['slow but even', () => 60, 'high', 'capable-device'],
  ['too few frames', () => 500, 'high', 'capable-device'],
])('a measurement: %s', (_, interval, tier, source) => {
  // Eight cores and no memory reading make the device count as capable, so each row starts at
  // `high`. The stub is needed only while `initQuality` reads the signs.
  vi.stubGlobal('navigator', { userAgent: '', hardwareConcurrency: 8 })
  initQuality()
  vi.unstubAllGlobals()
  const start = performance.now()
  // Three early frames come before a pause of almost a second; the expected 16.5 holds only if
  // they stay out of the reckoning.
  const times = [start, start + 10, start + 20]
  for (let index = 0, time = start + 1_000; time < start + 2_800; time += interval(index++)) times.push(time)
  const lowered = vi.fn<(profile: { tier: string }) => void>()
  startFpsProbe(() => times, lowered)
  vi.advanceTimersByTime(2_800)
  expect([getQualityTier(), getQualitySource()]).toEqual([tier, source])
  expect(lowered).toHaveBeenCalledTimes(tier === 'high' ? 0 : 1)
})

test('without WebGL 2 one notice takes the place of the splash', () => {
  const splash = root.appendChild(document.createElement('div'))
  splash.id = 'boot-splash'
  showWebGLMessage()
  // The second call has to find the first notice by its id instead of adding another.
  showWebGLMessage()
  expect(root.querySelectorAll('#webgl-missing[role=alert] .compat-card')).toHaveLength(1)
  expect([splash.hidden, root.dataset.sceneReady]).toEqual([true, 'true'])
})

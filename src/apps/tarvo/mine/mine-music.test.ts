/*
 * Runs the music module against a fake Audio class that records its instances, checking the choice
 * of track, resuming after a pause, the stored switch and a stop that overtakes a pending start.
 */
import { beforeEach, expect, test, vi } from 'vitest'

class FakeAudio {
  static all: FakeAudio[] = []
  src = ''
  paused = true
  currentTime = 0
  constructor() {
    FakeAudio.all.push(this)
  }
  getAttribute = () => this.src || null
  play = async (): Promise<void> => void (this.paused = false)
  pause = () => void (this.paused = true)
}

beforeEach(() => {
  // The module keeps its players and switch in module variables, so each test imports it anew
  // after storage is cleared and Audio replaced.
  vi.resetModules()
  localStorage.clear()
  FakeAudio.all = []
  vi.stubGlobal('Audio', FakeAudio)
})

test('day and night have their own tracks, another each day', async () => {
  const { pickMineTrack } = await import('./mine-music')
  const trackAt = (day: number, hour: number) =>
    /[^/]+$/.exec(pickMineTrack(new Date(2026, 2, day, hour)))![0]
  expect([trackAt(5, 17), trackAt(5, 18)].map((name) => name.split('-')[0])).toEqual(['day', 'night'])
  expect(trackAt(5, 12)).not.toBe(trackAt(6, 12))
})

test('it goes on where it was interrupted, and stays silent while it is switched off', async () => {
  const music = await import('./mine-music')
  music.prepareMineMusic()
  music.startMineMusic()
  // The second element, the partner, is only created once play has resolved, so its arrival shows
  // that the start is complete.
  await vi.waitFor(() => expect(FakeAudio.all).toHaveLength(2))
  const [player] = FakeAudio.all
  player!.currentTime = 12
  music.pauseMineMusic()
  expect(player!.paused).toBe(true)
  music.resumeMineMusic()
  expect([player!.paused, player!.currentTime]).toEqual([false, 12])
  music.toggleMineMusic()
  music.startMineMusic()
  expect([player!.paused, localStorage.getItem('tarvo.mine.music')]).toEqual([true, '0'])
  music.toggleMineMusic()
  expect(player!.paused).toBe(false)
  music.stopMineMusic()
  music.resumeMineMusic()
  expect([player!.paused, player!.currentTime]).toEqual([true, 0])
})

test('a start that is answered after the report closed is silenced', async () => {
  let begin = () => {}
  class SlowAudio extends FakeAudio {
    constructor() {
      super()
      // The promise stays open until begin is called, which lets the stop come first.
      this.play = () =>
        new Promise<void>((resolve) => (begin = resolve)).then(() => void (this.paused = false))
    }
  }
  vi.stubGlobal('Audio', SlowAudio)
  const music = await import('./mine-music')
  music.startMineMusic()
  music.stopMineMusic()
  begin()
  // A timer runs after the pending promise callbacks, so the late start has been handled by then.
  await new Promise((resolve) => setTimeout(resolve))
  expect(FakeAudio.all[0]!.paused).toBe(true)
})

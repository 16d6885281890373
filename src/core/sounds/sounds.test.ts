/*
 * Checks two timing rules of the sounds: a priming that settles late must not disturb a sound
 * played since, and a wallet mark is good for one sound within its time. The first uses a fake
 * audio element, the second a fake clock.
 */
import { expect, it, vi } from 'vitest'
import { playCoinDropSound, primeCoinDropSound, stopSoundEffect } from './sound-effects'
import { consumeWalletSuccessSound, markWalletSuccessSound } from './wallet-success-sound'

it('lets a late priming leave the real sound alone', async () => {
  // Keeps the resolvers of play(), so that the test decides when a start is reported.
  const starts: (() => void)[] = []
  const made: FakeAudio[] = []
  class FakeAudio {
    volume = 1
    muted = false
    currentTime = 0
    playing = false
    constructor() {
      made.push(this)
    }
    load() {}
    pause() {
      this.playing = false
    }
    play() {
      this.playing = true
      return new Promise<void>((resolve) => starts.push(resolve))
    }
  }
  vi.stubGlobal('Audio', FakeAudio)

  // Stopping only looks for an existing player, so it creates no audio element.
  stopSoundEffect('coin-drop')
  expect(made).toHaveLength(0)
  primeCoinDropSound()
  expect(made[0]).toMatchObject({ playing: true, muted: true, volume: 0 })
  playCoinDropSound()
  // Reports both starts. The priming's generation is outdated by the play, so its callback must
  // not rewind the sound.
  starts.forEach((started) => started())
  await Promise.resolve()
  await Promise.resolve()
  expect(made).toMatchObject([{ playing: true, muted: false, volume: 0.55 }])

  primeCoinDropSound()
  starts.at(-1)!()
  await vi.waitFor(() => expect(made[0]).toMatchObject({ playing: false, muted: false, volume: 0.55 }))
  vi.unstubAllGlobals()
})

it('owes a wallet message its sound once, for half a minute', () => {
  const takenAfter = (ms: number) => {
    vi.useFakeTimers({ now: 1_000_000 })
    markWalletSuccessSound(' m1 ')
    vi.setSystemTime(1_000_000 + ms)
    const taken = [consumeWalletSuccessSound('m1'), consumeWalletSuccessSound('m1')]
    vi.useRealTimers()
    return taken
  }
  // An age of exactly 30000 ms still counts, and a mark from the future doesn't. The second answer
  // is false in each row because the first look removes the mark, even an expired one.
  expect([0, 30_000, 30_001, -1].map(takenAfter)).toEqual([
    [true, false],
    [true, false],
    [false, false],
    [false, false],
  ])
})

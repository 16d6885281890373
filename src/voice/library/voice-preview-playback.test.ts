/*
 * Drives preview playback with faked `play`, `fetch` and object URLs, and reads the outcome from
 * the playing text, the toasts and the recorded audio elements. The module's state outlives a
 * test, so each one starts by stopping whatever the last left playing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import {
  isVoicePreviewPlaying,
  playVoicePreview,
  stopVoicePreview,
  toggleVoicePreview,
} from './voice-preview-playback'
import { normalizePreviewUrl, prefetchVoicePreview } from './voice-preview-source'

/**
 * `vi.mock` factories are lifted above the imports, so the mock they use has to be hoisted with
 * them.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/ui/toast/global-toast', () => ({ showCwGlobalToast: toast }))
vi.mock('@/core/session/access', async (original) => ({
  ...(await original<object>()),
  getAccessToken: () => 'token',
}))

const stored = (name: string) => `${location.origin}/corvane/${name}.mp3`
const sounds: HTMLAudioElement[] = []

beforeEach(() => {
  stopVoicePreview()
  toast.mockReset()
  sounds.length = 0
  // A plain function is needed here, since `this` is the audio element. `sounds` thus lists
  // elements in the order they were played.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLAudioElement) {
    sounds.push(this)
  })
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue()
})

test('one clip at a time, and a second tap ends it', async () => {
  const playing = ref('')
  expect(await playVoicePreview('/a.mp3', playing, 'test')).toBe(true)
  expect(isVoicePreviewPlaying('/a.mp3', playing)).toBe(true)
  // Deliberately not awaited: the next call overtakes it while it waits for its source, so it
  // gives false and never reaches `play`.
  const late = playVoicePreview('/b.mp3', playing, 'test')
  expect(await playVoicePreview('/c.mp3', playing, 'test')).toBe(true)
  expect(await late).toBe(false)
  // The first sound is `/a.mp3`, which lost its address when it was stopped.
  expect(sounds[0]?.hasAttribute('src')).toBe(false)
  expect(isVoicePreviewPlaying('/c.mp3', playing)).toBe(true)
  await toggleVoicePreview('/c.mp3', playing, 'test')
  expect(playing.value).toBe('')
  expect(toast).not.toHaveBeenCalled()
})

test('what can’t be played is told', async () => {
  const playing = ref('')
  expect(['data:audio/wav,x', 'ftp://a/b', ' ', 5].map(normalizePreviewUrl)).toEqual(['', '', '', ''])
  await toggleVoicePreview('', playing, 'test', {}, { missing: '没有声音' })
  expect(toast).toHaveBeenLastCalledWith('没有声音')
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
  vi.mocked(HTMLMediaElement.prototype.play).mockRejectedValue(new Error('no'))
  expect(await playVoicePreview('/a.mp3', playing, 'test')).toBe(false)
  expect(toast).toHaveBeenLastCalledWith('试听暂时不可用，不影响已保存声音')
})

test('stored clips come through the server; the thirteenth pushes out the first, unless it is playing', async () => {
  let made = 0
  // Numbered addresses show which clip was stored when; the loop waits for each number, so the
  // order is fixed.
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `blob:clip${(made += 1)}`)
  const revoke = vi.spyOn(URL, 'revokeObjectURL').mockReturnValue()
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('x'))
  for (let clip = 1; clip <= 13; clip++) {
    // Clip 1 is playing when the thirteenth arrives, so its address can't be revoked yet.
    if (clip === 13) await playVoicePreview(stored('1'), ref(''), 'test')
    prefetchVoicePreview(stored(`${clip}`))
    await vi.waitFor(() => expect(made).toBe(clip))
  }
  expect(revoke).not.toHaveBeenCalled()
  // Stopping gives clip 1 back, and the postponed revoke follows.
  stopVoicePreview()
  await vi.waitFor(() => expect(revoke.mock.calls).toEqual([['blob:clip1']]))
  await playVoicePreview(stored('13'), ref(''), 'test')
  // Thirteen requests for thirteen clips mean that both plays used the stored copies.
  expect([sounds[1]?.getAttribute('src'), fetched.mock.calls.length]).toEqual(['blob:clip13', 13])

  // Clip 1 has been pushed out and must be requested again; after the 502 its plain address is
  // played instead.
  fetched.mockResolvedValue(new Response('', { status: 502 }))
  await playVoicePreview(stored('1'), ref(''), 'test')
  expect(sounds[2]?.getAttribute('src')).toBe(stored('1'))
})

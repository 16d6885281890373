/*
 * Runs the native file reader and the voice pickers against a fake phone whose plugin serves a
 * made-up file of 9 MiB in chunks. The tests follow a file from picking through reading to the
 * deletion of the phone's copy. The fake phone is shared by all of them, so it is set up afresh
 * before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { FakePhone } from '@/platform/fake-phone'
import { readNativeTempFile } from './native-media-picker'
import { pickVoiceAudioFile, pickVoiceCloneAudio } from './pick-voice-media'

/**
 * Filled by the mock factory below, which runs before the test bodies; hoisting makes the holder
 * exist by then.
 */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})

const MIB = 1024 * 1024
const deleteTempFile = vi.fn(async () => undefined)
const readTempFileChunk = vi.fn()

function becomePhone(calls: Record<string, () => unknown> = {}): void {
  // The given calls come last, so a test can also replace the two defaults.
  phone.current.become('ios', { NativeMediaPicker: { deleteTempFile, readTempFileChunk, ...calls } })
}

/** Each byte says in which MiB of the file it lies. */
beforeEach(() => {
  deleteTempFile.mockClear()
  // A full reset, since a test may leave behind an answer of its own that would stall the next
  // read.
  readTempFileChunk.mockReset().mockImplementation(async ({ offset, length }) => {
    // With chunks of 4 MiB the sizes are 4, 4 and 1. The division below needs whole MiB, so a
    // chunk length that isn't one would break this fake.
    const size = Math.min(length, 9 * MIB - offset)
    const bytes = Buffer.from(Array.from({ length: size / MIB }, (_, at) => offset / MIB + at))
    const base64 = Buffer.concat([...bytes].map((value) => Buffer.alloc(MIB, value))).toString('base64')
    // The blank name of the first chunk must not replace the one known so far; the later
    // `song.m4a` must.
    return { base64, eof: offset + size === 9 * MIB, filename: offset ? 'song.m4a' : ' ' }
  })
  becomePhone()
})

test('a large file comes in three pieces, in order, and its copy goes', async () => {
  // Neither the picked file nor a chunk names a type, so the default given here stays.
  const file = await readNativeTempFile({ path: '/t/1', size: 9 * MIB }, 'image', 'audio/mp4')
  const bytes = new Uint8Array(await file!.arrayBuffer())
  expect([file?.name, file?.type, bytes.length]).toEqual(['song.m4a', 'audio/mp4', 9 * MIB])
  // The bytes at 3 and 4 MiB lie on either side of the first seam, and 8 is the last piece.
  expect([0, 3, 4, 8].map((at) => bytes[at * MIB])).toEqual([0, 3, 4, 8])
  expect(readTempFileChunk).toHaveBeenCalledTimes(3)
  expect(deleteTempFile).toHaveBeenCalledWith({ path: '/t/1' })
})

test('one that is too large is not read, one that stalls fails, and neither copy stays', async () => {
  becomePhone({ pickAudioFile: () => Promise.resolve({ path: '/t/2', size: 21 * MIB }) })
  const tooLarge = pickVoiceAudioFile({ maxBytes: 20 * MIB, tooLargeError: 'voice_audio_too_large' })
  await expect(tooLarge).rejects.toThrow('voice_audio_too_large')
  expect(readTempFileChunk).not.toHaveBeenCalled()
  // No bytes and no end: without a failure the reader would ask for the same offset forever.
  readTempFileChunk.mockResolvedValue({ base64: '', eof: false })
  await expect(readNativeTempFile({ path: '/t/3' }, 'a', 'b')).rejects.toThrow(
    'media_picker_file_read_failed',
  )
  // One deletion for each of the two files, though both reads failed.
  expect(deleteTempFile).toHaveBeenCalledTimes(2)
})

test('an older app gives the whole video, and its import is told once', async () => {
  const onImportStart = vi.fn()
  const pickVideoFromLibrary = async () => {
    phone.current.emit('NativeMediaPicker', 'mediaPickerImportStarted', { kind: 'video' })
    return { path: '/t/4', filename: 'me.mov' }
  }
  // Leaves out `pickVideoAudioForVoiceClone`, which is what makes this phone an older one.
  becomePhone({ pickVideoFromLibrary })
  expect(await pickVoiceCloneAudio({ onImportStart })).toMatchObject({ type: 'video/quicktime' })
  expect(onImportStart).toHaveBeenCalledTimes(1)
  expect(phone.current.emit('NativeMediaPicker', 'mediaPickerImportStarted')).toBe(0)
  // Here the newer call exists and the user backs out, which gives null and no error.
  becomePhone({ pickVideoAudioForVoiceClone: () => Promise.reject(new Error('media_picker_cancelled')) })
  expect(await pickVoiceCloneAudio()).toBeNull()
})

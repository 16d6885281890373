// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import { createFakeBackend } from '../domains/fake-backend'
import type { StreamReceiver } from '../streams'
import type { Call } from './records'
import { serveVoice } from './voice-stream'

const SAMPLES_A_SECOND = 16_000
const told: Record<string, unknown>[] = []
const close = vi.fn()
let server: ReturnType<typeof createFakeBackend>
let stream: StreamReceiver

// The call is put straight into the `voiceCalls` state with only the fields these tests touch,
// because `serveVoice` looks it up there and refuses an unknown id.
beforeEach(() => {
  vi.useFakeTimers()
  told.length = 0
  server = createFakeBackend()
  const { backend, userId } = server
  const call: Partial<Call> = { voiceCallId: 'call', userId, heardAt: Date.now(), lines: [], said: [] }
  backend.state.slice('voiceCalls', () => ({ [userId]: call }))
  stream = serveVoice(backend, {
    userId,
    streamId: 1,
    subjectId: 'call',
    metadata: { voiceCallId: 'call', sampleRate: SAMPLES_A_SECOND },
    sendControl: (message) => void told.push(message),
    sendPcm: () => undefined,
    close,
  })
  // Closing the stream clears a speech timer that may still be pending, before real timers return.
  return () => {
    stream.closed?.('test')
    server.close()
    vi.useRealTimers()
  }
})

/**
 * Feeds sound in pieces of a tenth of a second. The samples alternate in sign at one size, so 3000
 * measures about 0.092 and 10 about 0.0003. No clock has to advance, as the detector counts
 * samples.
 */
function hear(seconds: number, loudness: number): void {
  for (let tenth = 0; tenth < seconds * 10; tenth++) {
    const samples = Int16Array.from(
      { length: SAMPLES_A_SECOND / 10 },
      (_, at) => (at % 2 ? 1 : -1) * loudness,
    )
    stream.pcm?.(new Uint8Array(samples.buffer))
  }
}
const types = () => told.map(({ type }) => type).filter((type) => type !== 'pcm_uplink_ack')

test('whoever speaks and falls silent has had their turn; speaking over the character stops it', () => {
  hear(1, 3000)
  hear(0.5, 10)
  expect(types()).toEqual(['partial_transcript'])
  // The first half second of quiet was too short; the turn ends once 800 ms have gathered.
  hear(0.5, 10)
  expect(types().slice(1)).toEqual(['final_transcript', 'state', 'awaiting_reply'])
  const { turnId, generationId } = told.at(-1)!
  told.length = 0
  stream.control?.({ type: 'npc_reply', text: '在呢', turnId, generationId })
  expect(types()).toEqual(['state', 'npc_text', 'tts_start', 'tts_end'])
  // Over the character's voice the detector needs 350 ms above 0.035, which this second of sound
  // provides.
  hear(1, 3000)
  expect(told.find(({ type }) => type === 'playback_stop')).toMatchObject({ generationId })
})

test('a phone that writes for itself is believed, unless nobody listens', () => {
  stream.control?.({ type: 'phone_writes', active: true })
  hear(1, 3000)
  // This silence would end a turn by length alone; since the phone writes, only its final text may
  // count.
  hear(1, 0)
  stream.control?.({ type: 'phone_heard', text: '今天好累', isFinal: true })
  stream.control?.({ type: 'asr_suspend' })
  stream.control?.({ type: 'phone_heard', text: '听见吗', isFinal: true })
  const turns = told.filter(({ type }) => type === 'awaiting_reply')
  expect([turns, types().at(-1)]).toEqual([
    [expect.objectContaining({ userText: '今天好累' })],
    'asr_suspend_ack',
  ])
})

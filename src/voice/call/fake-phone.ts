/*
 * Plays the phone's plugin and the gateway stream in memory, so that tests can run the real bridge
 * code. Plugin calls are recorded by name and answered from a table that a test may change, and
 * `emit` plays the phone's events. The fake streams keep the handlers they were opened with,
 * through which a test can speak as the server.
 */
import { vi } from 'vitest'
import type { StreamHandlers } from '@/core/gateway/stream-mux'

type Listener = (data: object) => void

/** The phone and its way to the server, for tests only: what was asked of them, in order. */
export function createFakePhone() {
  const listeners = new Map<string, Set<Listener>>()
  const asked: string[] = []
  // These are the least the bridge accepts: the ringback echoes its token, and the connect
  // confirms both the duplex mode and its check.
  const answers: Record<string, (options: Record<string, unknown>) => unknown> = {
    isAvailable: () => ({ available: true, voiceV2: true, callRecordingV1: true }),
    startRingback: ({ ringbackToken }) => ({ ringbackToken }),
    connectVoiceSession: () => ({ playbackListenMode: 'aec_duplex', duplexVerified: true }),
    startCallRecording: () => ({ ok: true }),
  }
  const plugin = new Proxy(answers, {
    get: (known, method: string) => async (options: Record<string, unknown>) => {
      asked.push(method)
      // Looked up at call time, so an answer replaced in mid-test takes effect at once. A method
      // without an entry resolves with undefined, which the bridge reads as {}.
      return known[method]?.(options)
    },
  })
  const phone = {
    isThere: true,
    asked,
    answers,
    emit: (event: string, data: object = {}) => listeners.get(event)?.forEach((listener) => listener(data)),
    listenerCount: () => [...listeners.values()].reduce((sum, { size }) => sum + size, 0),
    reset(): void {
      // Emptied in place because `asked` has been handed out; a new array would leave tests
      // looking at the old one. Answers and listeners survive a reset.
      asked.length = 0
      phone.isThere = true
    },
    bridge: {
      // Reads isThere on each call, so a test can take the phone away while a call runs.
      detectPlatformRuntime: () => ({ nativeShell: phone.isThere, platform: 'android' }),
      isPluginAvailable: () => phone.isThere,
      getPlugin: () => plugin,
      convertFileSrc: (path: string) => path,
      async addPluginListener(_plugin: string, event: string, listener: Listener) {
        const heard = listeners.get(event) ?? new Set()
        // A Set keeps a listener added twice for one event just once, and one removal then takes
        // it away.
        listeners.set(event, heard.add(listener))
        return () => heard.delete(listener)
      },
    },
  }
  return phone
}

export function createFakeStreams() {
  const streams = {
    handlers: null as StreamHandlers | null,
    metadata: {} as object,
    open: vi.fn(async ({ metadata }: { metadata: object }, handlers: StreamHandlers) => {
      Object.assign(streams, { handlers, metadata })
    }),
    close: vi.fn(() => void (streams.handlers = null)),
    sendControl: vi.fn(() => streams.handlers !== null),
    sendPcm: vi.fn(() => true),
  }
  return streams
}

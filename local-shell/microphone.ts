/**
 * Records the microphone to a Blob while a timer measures the same stream for a loudness level.
 * Pausing and resuming keep a running total of the recorded time, and stopping ends the recorder
 * before it releases the microphone and the audio context. A refused microphone surfaces as the
 * error speech_permission_denied.
 */
const LEVEL_MS = 80
/** Ordinary speech fills about a quarter of what a microphone can tell. */
const GAIN = 4
/**
 * In order of preference. If the browser supports neither, the recorder is left to pick its own
 * format.
 */
const TYPES = ['audio/mp4', 'audio/webm']

export interface MicrophoneRecording {
  pause(): void
  resume(): void
  stop(): Promise<{ sound: Blob; durationMs: number }>
}

/** Records what the machine hears, and tells how loud it is. */
export async function recordMicrophone(onLevel: (level: number) => void): Promise<MicrophoneRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(() => {
    throw new Error('speech_permission_denied')
  })
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(samples)
    // The mean of the squares; its root is the loudness. A root of 0.125 is reported as 0.5, and
    // from 0.25 upwards the level stays at 1.
    const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length
    onLevel(Math.min(1, Math.sqrt(power) * GAIN))
  }, LEVEL_MS)

  const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, { mimeType })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const ended = new Promise((resolve) => (recorder.onstop = resolve))
  let runsSince = Date.now()
  let recordedMs = 0
  recorder.start()
  const pause = () => {
    if (recorder.state !== 'recording') return
    recorder.pause()
    // Only running stretches count: start at 0, pause at 4000, resume at 10000 and stop at 11500
    // give 4000 + 1500 = 5500 ms.
    recordedMs += Date.now() - runsSince
  }

  return {
    pause,
    resume() {
      if (recorder.state !== 'paused') return
      recorder.resume()
      runsSince = Date.now()
    },
    async stop() {
      // Adds the last running stretch to the total. When already paused it does nothing, so no
      // time is counted twice.
      pause()
      const durationMs = recordedMs
      clearInterval(timer)
      recorder.stop()
      // The final data arrives before the stop event, so the pieces may be joined only after this.
      await ended
      for (const track of stream.getTracks()) track.stop()
      await context.close()
      return { sound: new Blob(pieces, { type: mimeType }), durationMs }
    },
  }
}

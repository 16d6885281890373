// The page runs no script that was made in memory.
import recorderUrl from './pcm-recorder.js?url&no-inline'

const PROCESSOR = 'cw-pcm-recorder'
const BLOCK_SAMPLES = 4096

/** Enough for speech. */
export const SAMPLE_RATE = 16_000

type OnBlock = (samples: Float32Array, sampleRate: number) => void

/** At the rate at which recordings are kept; where that is refused, at the microphone's own. */
function createContext(stream: MediaStream): AudioContext {
  let context: AudioContext | undefined
  try {
    context = new AudioContext({ sampleRate: SAMPLE_RATE })
    // Some browsers refuse only here to take a microphone of another rate.
    context.createMediaStreamSource(stream).disconnect()
    return context
  } catch {
    context?.close().catch(() => undefined)
    return new AudioContext()
  }
}

/** Hands over what the microphone hears, block by block. Resolves with the function that ends it. */
export async function captureMicrophone(onBlock: OnBlock): Promise<() => void> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: false })
  const stopTracks = () => stream.getTracks().forEach((track) => track.stop())
  let context: AudioContext | undefined
  try {
    const running = (context = createContext(stream))
    if (running.state === 'suspended') await running.resume()
    const source = running.createMediaStreamSource(stream)
    const capture = await createCapture(running, (samples) => onBlock(samples, running.sampleRate))
    // Nothing runs that doesn't lead to the speaker.
    const silence = running.createGain()
    silence.gain.value = 0
    source.connect(capture).connect(silence).connect(running.destination)
    return () => {
      for (const node of [source, capture, silence]) node.disconnect()
      stopTracks()
      running.close().catch(() => undefined)
    }
  } catch (error) {
    stopTracks()
    context?.close().catch(() => undefined)
    throw error
  }
}

async function createCapture(
  context: AudioContext,
  onSamples: (samples: Float32Array) => void,
): Promise<AudioNode> {
  try {
    await context.audioWorklet.addModule(recorderUrl)
    const node = new AudioWorkletNode(context, PROCESSOR)
    node.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onSamples(data)
    return node
  } catch {
    // Older web views.
    const node = context.createScriptProcessor(BLOCK_SAMPLES, 1, 1)
    node.onaudioprocess = ({ inputBuffer }) => onSamples(inputBuffer.getChannelData(0))
    return node
  }
}

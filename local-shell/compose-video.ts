/*
 * Turns a voice recording into a video by playing it through in real time. The decoded voice and a
 * canvas feed one MediaRecorder, while a timer redraws the card and reports progress. Once the
 * stated duration has passed or the signal aborts, a redraw stops the recorder, and its stop event
 * lets the collected pieces become the returned Blob.
 */
import type { Options } from './phone-plugin'

const WIDTH = 720
const HEIGHT = 960
const FRAME_MS = 100

/** A card with the speaker and the line being said, and the voice itself. It takes as long as it plays. */
export async function composeVideo(
  { avatarUrl, peerName, audioUrl, captionLines, durationSec }: Options,
  onProgress: (percent: number) => void,
  cancelled: AbortSignal,
): Promise<Blob> {
  const sound = new AudioContext()
  try {
    const voice = sound.createBufferSource()
    const recording = await fetch(String(audioUrl))
    voice.buffer = await sound.decodeAudioData(await recording.arrayBuffer())
    const speaker = sound.createMediaStreamDestination()
    voice.connect(speaker)

    const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT })
    const avatar = await loadPicture(String(avatarUrl))
    const lines = (captionLines as string[]).filter((line) => line.trim())
    const tracks = [...canvas.captureStream().getTracks(), ...speaker.stream.getTracks()]
    const recorder = new MediaRecorder(new MediaStream(tracks))
    const pieces: Blob[] = []
    recorder.ondataavailable = ({ data }) => pieces.push(data)
    // Set before the recorder starts. The last data event comes before the stop event, so the
    // pieces are complete once this resolves.
    const ended = new Promise((resolve) => (recorder.onstop = resolve))

    const duration = Number(durationSec) * 1000
    const start = performance.now()
    const draw = () => {
      const share = Math.min(1, (performance.now() - start) / duration)
      // With 3 lines and a share of 0.4, floor(1.2) picks index 1; at share 1 the index 3 is held
      // back to 2. With no lines the index is -1 and the text falls back to an empty one.
      const line = lines[Math.min(lines.length - 1, Math.floor(share * lines.length))] ?? ''
      drawCard(canvas, avatar, String(peerName), line, share)
      onProgress(share * 100)
      // An abort takes effect at the next redraw and still yields a Blob of what was recorded so
      // far. The state check keeps a later tick from stopping the recorder twice.
      if ((share === 1 || cancelled.aborted) && recorder.state === 'recording') recorder.stop()
    }
    recorder.start()
    voice.start()
    draw()
    const timer = setInterval(draw, FRAME_MS)
    await ended
    clearInterval(timer)
    return new Blob(pieces, { type: recorder.mimeType })
  } finally {
    await sound.close()
  }
}

async function loadPicture(url: string): Promise<HTMLImageElement | null> {
  // crossOrigin has to be set before src starts the load: a picture from another origin drawn
  // without it would taint the canvas, whose stream could then not be recorded.
  const picture = Object.assign(new Image(), { crossOrigin: 'anonymous', src: url })
  return picture.decode().then(
    () => picture,
    () => null,
  )
}

function drawCard(
  canvas: HTMLCanvasElement,
  avatar: HTMLImageElement | null,
  name: string,
  line: string,
  share: number,
): void {
  const context = canvas.getContext('2d')
  if (!context) return
  context.fillStyle = '#faf8f4'
  context.fillRect(0, 0, WIDTH, HEIGHT)
  if (avatar) context.drawImage(avatar, WIDTH / 2 - 90, 180, 180, 180)
  context.fillStyle = '#3c2a24'
  context.textAlign = 'center'
  context.font = '600 40px system-ui'
  context.fillText(name, WIDTH / 2, 440)
  context.font = '32px system-ui'
  // Cuts the line into rows of at most 18 characters, counted by code point: 40 characters give
  // rows of 18, 18 and 4 at heights 540, 590 and 640.
  for (const [at, part] of (line.match(/.{1,18}/gu) ?? []).entries()) {
    context.fillText(part, WIDTH / 2, 540 + at * 50)
  }
  context.fillStyle = '#fee500'
  context.fillRect(0, HEIGHT - 16, WIDTH * share, 16)
}

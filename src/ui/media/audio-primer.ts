import { encodeWav } from './wav'

const LENGTH_MS = 220
const SAMPLES_PER_MS = 48
/** Some phones never tell that it has ended. */
const LONGEST_MS = LENGTH_MS + 160

/** Stops the element and lets go of what it was loading. */
export function unloadAudio(audio: HTMLAudioElement): void {
  audio.pause()
  audio.removeAttribute('src')
  audio.load()
}

/** Plays a moment of silence: right after a recording the phone would swallow the first word. */
export function playSilentPrimer(): { done: Promise<void>; stop(): void } {
  const url = URL.createObjectURL(
    encodeWav(new Float32Array(LENGTH_MS * SAMPLES_PER_MS), 1000 * SAMPLES_PER_MS),
  )
  const audio = new Audio(url)
  let isOver = false
  let finish = (): void => undefined
  function stop(): void {
    if (isOver) return
    isOver = true
    unloadAudio(audio)
    URL.revokeObjectURL(url)
    finish()
  }
  const done = new Promise<void>((resolve) => (finish = resolve))
  audio.addEventListener('ended', stop)
  setTimeout(stop, LONGEST_MS)
  audio.play().catch(stop)
  return { done, stop }
}

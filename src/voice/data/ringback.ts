import ringbackUrl from './voice-call-ringback.wav'

let player: HTMLAudioElement | null = null

export function startRingback(): void {
  if (player || typeof Audio === 'undefined') return
  player = new Audio(ringbackUrl)
  player.loop = true
  player.play()?.catch(() => undefined) // a page that was never touched may not play
}

export function stopRingback(): void {
  player?.pause()
  player?.removeAttribute('src')
  player = null
}

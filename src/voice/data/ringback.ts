import ringbackUrl from './voice-call-ringback.wav'

let player: HTMLAudioElement | null = null

export function startRingback(): void {
  if (player || typeof Audio === 'undefined') return
  const own = new Audio(ringbackUrl)
  player = own
  own.loop = true
  own.play()?.catch(() => {
    // A page that was never touched may not play; a later start tries again.
    if (player === own) player = null
  })
}

export function stopRingback(): void {
  player?.pause()
  player?.removeAttribute('src')
  player = null
}

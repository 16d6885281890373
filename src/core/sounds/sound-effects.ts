import coinDrop from './coin-drop.wav'
import letterExtract from './letter-extract.wav'
import letterOpen from './letter-open.wav'
import letterSend from './letter-send.wav'

export type SoundEffect = keyof typeof SOUND_EFFECTS

export const SOUND_EFFECTS = {
  'letter-send': { url: letterSend, volume: 0.4 },
  'coin-drop': { url: coinDrop, volume: 0.55 },
  'letter-open': { url: letterOpen, volume: 0.58 },
  'letter-extract': { url: letterExtract, volume: 0.5 },
}

interface Player {
  element: HTMLAudioElement
  volume: number
  /** Raised by whoever takes the element over, so that a late answer to an earlier start changes nothing. */
  generation: number
}

const players = new Map<SoundEffect, Player>()

export function playSoundEffect(sound: SoundEffect): void {
  takeOver(playerOf(sound), ({ element, volume }) => {
    element.loop = false
    rewind(element)
    unmute(element, volume)
    start(element)
  })
}

/** During a tap: a web view lets the sound play later, after an answer, only when it has started once. */
export function primeSoundEffect(sound: SoundEffect): void {
  takeOver(playerOf(sound), (player) => {
    const { element, volume, generation } = player
    const isMine = () => player.generation === generation
    rewind(element)
    element.volume = 0
    element.muted = true
    element.load()
    start(element, (hasStarted) => {
      if (!isMine()) return
      if (hasStarted) rewind(element)
      unmute(element, volume)
    })
  })
}

export function stopSoundEffect(sound: SoundEffect): void {
  takeOver(players.get(sound), ({ element, volume }) => {
    rewind(element)
    unmute(element, volume)
  })
}

export const primeCoinDropSound = (): void => primeSoundEffect('coin-drop')
export const playCoinDropSound = (): void => playSoundEffect('coin-drop')

function playerOf(sound: SoundEffect): Player | undefined {
  if (typeof Audio === 'undefined') return undefined
  let player = players.get(sound)
  if (!player) {
    const { url, volume } = SOUND_EFFECTS[sound]
    const element = new Audio(url)
    element.preload = 'auto'
    element.volume = volume
    players.set(sound, (player = { element, volume, generation: 0 }))
  }
  return player
}

/** A sound is an extra: a device that refuses it must not stop what it goes with. */
function takeOver(player: Player | undefined, work: (player: Player) => void): void {
  if (!player) return
  player.generation++
  try {
    work(player)
  } catch (error) {
    console.debug('[cw-sound]', error)
  }
}

function rewind(element: HTMLAudioElement): void {
  element.pause()
  element.currentTime = 0
}

function unmute(element: HTMLAudioElement, volume: number): void {
  element.muted = false
  element.volume = volume
}

function start(element: HTMLAudioElement, settled: (hasStarted: boolean) => void = () => undefined): void {
  // Old web views answer nothing.
  Promise.resolve(element.play()).then(
    () => settled(true),
    () => settled(false),
  )
}

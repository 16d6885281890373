/*
 * Plays the film and the sound of eating from one shared element each, made on first use. Both are
 * primed muted within the user's tap, because browsers may refuse sound that no gesture has led
 * to. Later the controller's start unmutes the sound, while takePrimedEatFilm hands the film over
 * and parkEatFilm takes it back. Turn counters let a late callback notice that a newer use has
 * begun.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import filmUrl from './eating.mp4'
import soundUrl from './eating.wav'

/** Seconds into the film. */
export const EAT_FILM_MARKS = { dishesOut: 1.6, opened: 3.5, closed: 3.7 }

const VOLUMES = { android: 1, ios: 0.2, web: 0.2 }
const PARKED = 'position:fixed;left:-120vw;top:0;width:320px;height:568px;opacity:0;pointer-events:none'

let sound: HTMLAudioElement | null = null
let soundTurn = 0
let film: HTMLVideoElement | null = null
let filmTurn = 0
let isPrimed = false

function log(event: string): void {
  const { paused, muted, volume, currentTime } = sound ?? {}
  console.info('[tarvo-eat-sound]', event, { paused, muted, volume, currentTime })
}

function theSound(): HTMLAudioElement {
  if (sound) return sound
  sound = new Audio(soundUrl)
  sound.preload = 'auto'
  for (const event of ['error', 'playing', 'ended']) sound.addEventListener(event, () => log(event))
  log('created')
  return sound
}

function theFilm(): HTMLVideoElement {
  if (film) return film
  film = document.createElement('video')
  Object.assign(film, {
    src: filmUrl,
    muted: true,
    defaultMuted: true,
    playsInline: true,
    preload: 'auto',
    controls: false,
    disablePictureInPicture: true,
  })
  // Phones that don't play inline would open the film full screen.
  film.setAttribute('playsinline', '')
  film.setAttribute('webkit-playsinline', '')
  film.setAttribute('aria-hidden', 'true')
  return film
}

function park(element: HTMLVideoElement): void {
  // Replaces all inline styles, including those set while the film was shown; appending then moves
  // the same element back to the body.
  element.style.cssText = PARKED
  document.body.append(element)
}

const rewind = (element: HTMLMediaElement) => {
  // Before the metadata is there, nothing has a timeline to rewind.
  if (element.readyState >= HTMLMediaElement.HAVE_METADATA) element.currentTime = 0
}

/** As soon as a receipt becomes possible. */
export function preloadEatMedia(): void {
  theSound().load()
  theFilm().load()
}

/** Within the tap: afterwards the phone lets the sound start by itself. */
export function primeEatSound(): void {
  const turn = ++soundTurn
  const element = theSound()
  element.muted = true
  rewind(element)
  element.play().then(
    () => {
      // If start or stop ran while play was pending, the turn has moved on; pausing now could
      // silence the real sound.
      if (turn !== soundTurn) return
      element.pause()
      rewind(element)
    },
    () => log('priming refused'),
  )
}

/** Within the tap: the film runs unseen until the overlay takes it over. */
export function primeEatFilm(): void {
  // Outdates the turn given out before, so a late parkEatFilm can't pull away the newly primed
  // film.
  filmTurn += 1
  const element = theFilm()
  park(element)
  element.muted = true
  rewind(element)
  // The overlay finds out by itself when it doesn't play.
  element.play().catch(() => undefined)
  isPrimed = true
}

export function takePrimedEatFilm(): { film: HTMLVideoElement; turn: number } | null {
  if (!isPrimed || !film) return null
  // Each priming can be taken once; a second taker gets null.
  isPrimed = false
  return { film, turn: filmTurn }
}

/** Unless somebody has primed it anew. */
export function parkEatFilm(turn: number): void {
  if (!film || turn !== filmTurn) return
  film.pause()
  park(film)
}

export function createEatSoundController() {
  return {
    start(): void {
      soundTurn += 1
      const element = theSound()
      element.muted = false
      element.volume = VOLUMES[detectPlatformRuntime().platform]
      rewind(element)
      element.play().catch(() => log('start refused'))
      log('start')
    },
    stop(): void {
      soundTurn += 1
      // Without a sound so far, stop doesn't create one.
      sound?.pause()
      log('stop')
    },
  }
}

/*
 * Plays one looping track chosen by date and hour, and holds the other track of its pair ready in
 * a second audio element. Prepare picks the track, start arms the music, and resume plays only
 * while it is armed and switched on. Pause keeps the position, whereas stop and release forget it.
 * As play is answered later, a numbered token tells playFrom whether its request is still the
 * current one.
 */
import { readonly, ref } from 'vue'
import { calendarDay } from '@/core/calendar-day'
import { mediaOrigin } from '@/platform/api-origin'
import { detectPlatformRuntime } from '@/platform/bridge'
import { LocalStorageAdapter } from '@/platform/storage'
import { unloadAudio } from '@/ui/media/audio-primer'
import { dayNumber } from './mine-slips'

const KEY = 'tarvo.mine.music'
const TRACKS = '/corvane/system-bgm/v1/'
const SEEK_TOLERANCE_S = 0.5
const storage = new LocalStorageAdapter()

const enabled = ref(readSwitch())
/** Whether the reader wants music; kept for the next time. */
export const mineMusicEnabled = readonly(enabled)

let isArmed = false
let track: string | null = null
let main: HTMLAudioElement | null = null
/** Only holds the pair's other track ready. */
let partner: HTMLAudioElement | null = null
let generation = 0
/** The play that is under way or goes on, 0 for none. */
let playing = 0
let rememberedAt = 0

const isAndroid = (): boolean => detectPlatformRuntime().platform === 'android'

function readSwitch(): boolean {
  try {
    // Anything but a stored 0, even nothing, means on.
    return storage.getItem(KEY) !== '0'
  } catch {
    return true
  }
}

/** One pair of tracks for the day and one for the night, in turns. */
export function pickMineTrack(now: Date): string {
  const pair = now.getHours() >= 6 && now.getHours() < 18 ? 'day' : 'night'
  // The parity of the day number alternates between 1 and 2 from one day to the next; the hours 6
  // to 17 take the day pair.
  const number = (dayNumber(calendarDay(now, 'Asia/Shanghai')) % 2) + 1
  return `${mediaOrigin()}${TRACKS}${pair}-${number}.mp3`
}

const partnerOf = (url: string) => url.replace(/-(\d)\.mp3$/, (_, n) => `-${n === '1' ? 2 : 1}.mp3`)

function silence(audio: HTMLAudioElement): void {
  if (isAndroid()) unloadAudio(audio)
  else audio.pause()
}

function stop(keepsPosition: boolean): void {
  playing = 0
  if (!main) {
    if (!keepsPosition) rememberedAt = 0
    return
  }
  if (!keepsPosition) rememberedAt = 0
  else if (main.currentTime > 0) rememberedAt = main.currentTime
  silence(main)
  if (!keepsPosition && !isAndroid()) main.currentTime = 0
}

function playerFor(url: string): HTMLAudioElement {
  // On Android an element without a src attribute is given up for a new one.
  if (!main || (isAndroid() && !main.getAttribute('src'))) main = new Audio()
  main.preload = 'auto'
  main.loop = true
  main.volume = isAndroid() ? 1 : 0.3
  // Setting src again would reload the track and lose its position.
  if (main.getAttribute('src') !== url) main.src = url
  return main
}

function seek(audio: HTMLAudioElement, position: number): boolean {
  if (position <= 0) return true
  audio.currentTime = position
  return Math.abs(audio.currentTime - position) <= SEEK_TOLERANCE_S
}

function holdPartnerReady(url: string): void {
  const other = partnerOf(url)
  partner ??= new Audio()
  if (partner.getAttribute('src') === other) return
  partner.preload = 'auto'
  partner.src = other
}

async function playFrom(position: number): Promise<void> {
  const url = track
  if (!url) return
  const audio = playerFor(url)
  const own = (playing = ++generation)
  // A seek may not take hold before the media has loaded, so it is checked here and repeated once
  // play has begun.
  const isPlaced = seek(audio, position)
  try {
    await audio.play()
  } catch {
    return // refused until the next tap
  }
  // A stop or a newer request may have come in while play was pending. If nothing is meant to play
  // or the element was replaced, it is silenced; if a newer request uses the same element, it is
  // left alone.
  if (playing === own && isArmed && enabled.value && track === url) {
    if (!isPlaced) seek(audio, position)
    holdPartnerReady(url)
  } else if (!playing || audio !== main) {
    silence(audio)
  }
}

export function prepareMineMusic(now = new Date()): void {
  isArmed = false
  track = pickMineTrack(now)
  stop(false)
}

export function startMineMusic(): void {
  isArmed = true
  resumeMineMusic()
}

export function resumeMineMusic(): void {
  if (!isArmed || !enabled.value) return
  track ??= pickMineTrack(new Date())
  // A player that already holds the track goes on from its own time; otherwise, or at 0, the
  // remembered position counts.
  const isHeld = main?.getAttribute('src') === track
  if (isHeld && !main!.paused) return
  void playFrom(isHeld && main!.currentTime > 0 ? main!.currentTime : rememberedAt)
}

export function pauseMineMusic(): void {
  stop(true)
}

export function stopMineMusic(): void {
  isArmed = false
  stop(false)
}

export function releaseMineMusic(): void {
  isArmed = false
  track = null
  stop(false)
}

export function toggleMineMusic(): void {
  enabled.value = !enabled.value
  try {
    storage.setItem(KEY, enabled.value ? '1' : '0')
  } catch {
    // then it lasts as long as the page
  }
  if (enabled.value) resumeMineMusic()
  else pauseMineMusic()
}

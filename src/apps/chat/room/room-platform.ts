import { detectPlatformRuntime } from '@/platform/bridge'

export interface RoomPlatform {
  nativeShell: boolean
  /** The window itself shrinks for the keyboard, and the phone says when it comes and goes. */
  isAndroidIme: boolean
  isIosNative: boolean
  /** Its own bar below the page is part of what the keyboard seems to cover. */
  isIosSafari: boolean
}

export function isAndroidClient(): boolean {
  return detectPlatformRuntime().platform === 'android'
}

/** Doesn't change while a room is open. */
export function roomPlatform(userAgent = navigator.userAgent): RoomPlatform {
  const { nativeShell, platform } = detectPlatformRuntime()
  return {
    nativeShell,
    isAndroidIme: nativeShell && platform === 'android',
    isIosNative: nativeShell && platform === 'ios',
    isIosSafari:
      !nativeShell &&
      /iPad|iPhone|iPod/i.test(userAgent) &&
      /Safari/i.test(userAgent) &&
      !/CriOS|FxiOS|EdgiOS/i.test(userAgent),
  }
}

/*
 * Gives typed access to the phone's speech plugin and tells whether it can be used. `nativeSpeech`
 * itself checks nothing, so callers ask for availability first.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'

export const NATIVE_SPEECH_PLUGIN = 'NativeSpeechInput'

/**
 * Fields are `unknown`, and the whole answer may be missing, so readers use `?.` and check each
 * type.
 */
type Answer = Record<string, unknown> | null | undefined

interface NativeSpeechPlugin {
  isAvailable(): Promise<Answer>
  prepare(options: { lang: string }): Promise<unknown>
  start(options: { lang: string; inputMode?: string }): Promise<unknown>
  stop(): Promise<Answer>
  abort(): Promise<unknown>
  recognizeWithSystemActivity(options: { lang: string }): Promise<Answer>
  readAudioFile(options: { path: string }): Promise<Answer>
  deleteAudioFile(options: { path: string }): Promise<unknown>
  getSpeechMode(): Promise<Answer>
  setSpeechMode(options: { cachedMode: 'cloud_file' }): Promise<Answer>
  setSpeechUserCloudOptIn(options: { enabled: boolean }): Promise<Answer>
  releaseWebMediaPlayback(): Promise<unknown>
  preparePlayback(): Promise<unknown>
}

export function isNativeSpeechPluginAvailable(): boolean {
  // Both are needed: the page runs inside the app, and that app has the plugin.
  return detectPlatformRuntime().nativeShell && isPluginAvailable(NATIVE_SPEECH_PLUGIN)
}

export function nativeSpeech(): NativeSpeechPlugin {
  return getPlugin<NativeSpeechPlugin>(NATIVE_SPEECH_PLUGIN)
}

/** Only Android phones choose between ways of recognising. */
export function hasAndroidSpeechPlugin(): boolean {
  return detectPlatformRuntime().platform === 'android' && isNativeSpeechPluginAvailable()
}

/**
 * An empty string becomes undefined too, so that a default after `??` applies to it.
 */
export const filledText = (value: unknown): string | undefined =>
  typeof value === 'string' && value ? value : undefined

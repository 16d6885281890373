/*
 * Wraps the phone's share plugin, so that callers get checked values instead of whatever the phone
 * sends. A composition is validated, subscribed to and then started; its progress and outcome
 * arrive as events, not from the start call. Starting and saving throw without the plugin, while
 * asking for capabilities, cancelling and subscribing quietly do nothing useful.
 */
import {
  addPluginListener,
  convertFileSrc,
  detectPlatformRuntime,
  getPlugin,
  isPluginAvailable,
} from '@/platform/bridge'
import { textOf } from '@/platform/read-values'

/** What the phone makes a share video of. */
export interface ShareCompose {
  templateKey: string
  avatarUrl: string
  peerName: string
  audioUrl: string
  captionLines: string[]
  durationSec: number
}

export interface ShareMediaCapabilities {
  pluginAvailable: boolean
  canCompose: boolean
  canSaveToAlbum: boolean
}

/**
 * The answers' fields are `unknown` because they come from the installed app; readers must check
 * them before use.
 */
export interface ShareMediaPlugin {
  getCapabilities(): Promise<{ canCompose?: unknown; canSaveToAlbum?: unknown }>
  startCompose(request: ShareCompose): Promise<unknown>
  cancelCompose(): Promise<unknown>
  saveToAlbum(options: { videoPath: string }): Promise<unknown>
  /** Older apps don't know it. */
  saveImageFromUrl(options: { url: string; explicitMark?: boolean }): Promise<{ saved?: unknown }>
}

interface ComposeHandlers {
  onProgress?: (percent: number) => void
  onDone?: (videoPath: string) => void
  onFailed?: (code: string, message: string) => void
}

const NAME = 'ShareMedia'

export const shareMedia = (): ShareMediaPlugin => getPlugin<ShareMediaPlugin>(NAME)

export function isShareMediaAvailable(): boolean {
  return detectPlatformRuntime().nativeShell && isPluginAvailable(NAME)
}

export function shareReadiness(pluginAvailable: boolean): 'ready' | 'plugin_unavailable' {
  return pluginAvailable ? 'ready' : 'plugin_unavailable'
}

/**
 * Doesn't reject when the plugin's promise does: a failed question gives the same answer as a
 * missing plugin. Only a literal `true` counts as a capability, so an omitted field means no.
 */
export async function getShareMediaCapabilities(): Promise<ShareMediaCapabilities> {
  const none = { pluginAvailable: false, canCompose: false, canSaveToAlbum: false }
  if (!isShareMediaAvailable()) return none
  return shareMedia()
    .getCapabilities()
    .then(
      ({ canCompose, canSaveToAlbum }) => ({
        pluginAvailable: true,
        canCompose: canCompose === true,
        canSaveToAlbum: canSaveToAlbum === true,
      }),
      () => none,
    )
}

/** Why this can't be made into a share video; null when it can. */
export function validateShareCompose(
  compose: Partial<Omit<ShareCompose, 'templateKey'>> | null | undefined,
): string | null {
  if (!compose) return 'share_compose_invalid'
  if (!compose.audioUrl?.trim()) return 'share_audio_missing'
  const { captionLines, durationSec } = compose
  // One line with text is enough: `['', '晚安']` passes, `[' ']` and `[]` don't.
  if (!Array.isArray(captionLines) || !captionLines.some((line) => line.trim()))
    return 'share_caption_missing'
  // `Number.isFinite` doesn't convert, so the string '3' is refused just like 0, -1 or NaN.
  return Number.isFinite(durationSec) && Number(durationSec) > 0 ? null : 'share_duration_invalid'
}

/** Resolves when the phone has begun. How it goes on is told to `subscribeShareCompose`. */
export async function startShareCompose(request: ShareCompose): Promise<void> {
  requirePlugin()
  await shareMedia().startCompose(request)
}

export async function cancelShareCompose(): Promise<void> {
  if (isShareMediaAvailable()) await shareMedia().cancelCompose()
}

export async function saveComposedVideoToAlbum(videoPath: string): Promise<void> {
  requirePlugin()
  await shareMedia().saveToAlbum({ videoPath })
}

/** Returns the function that ends the listening. */
export function subscribeShareCompose({ onProgress, onDone, onFailed }: ComposeHandlers): () => void {
  if (!isShareMediaAvailable()) return () => undefined
  const listeners = [
    addPluginListener<{ percent?: unknown }>(NAME, 'composeProgress', ({ percent }) => {
      // `Number(null)` would be 0 and throw the progress back, so a missing percent becomes NaN
      // and is dropped. A percent of 120 is passed on as 100.
      const value = Number(percent ?? NaN)
      if (Number.isFinite(value)) onProgress?.(Math.min(100, Math.max(0, value)))
    }),
    addPluginListener<{ videoPath?: unknown }>(NAME, 'composeDone', ({ videoPath }) => {
      // An event without a usable path is ignored, so `onDone` can rely on a non-empty, trimmed
      // one.
      const path = textOf(videoPath).trim()
      if (path) onDone?.(path)
    }),
    addPluginListener<{ code?: unknown; message?: unknown }>(NAME, 'composeFailed', ({ code, message }) =>
      onFailed?.(textOf(code).trim() || 'share_failed', textOf(message)),
    ),
  ]
  // Registration is asynchronous, so the removers are called when all listeners are registered. It
  // may therefore be called right after subscribing.
  return () => {
    Promise.all(listeners).then(
      (removers) => removers.forEach((remove) => remove()),
      (error: unknown) => console.debug('[cw-share] no composition events', error),
    )
  }
}

/** Where the page can load a file of the phone from; '' when nowhere. */
export function nativeFileSrc(path: string): string {
  try {
    return path.trim() && convertFileSrc(path.trim())
  } catch {
    return ''
  }
}

function requirePlugin(): void {
  const readiness = shareReadiness(isShareMediaAvailable())
  // The message is a code that `save` in `useShareRun` compares with, so both must change
  // together.
  if (readiness !== 'ready') throw new Error(readiness)
}

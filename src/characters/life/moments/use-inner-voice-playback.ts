/*
 * Starts and stops the playback of an inner voice, sharing the ref `playing` with the preview
 * player and stopping when its scope ends.
 */
import { onScopeDispose, readonly, ref } from 'vue'
import {
  isVoicePreviewPlaying,
  stopVoicePreview,
  toggleVoicePreview,
} from '@/voice/library/voice-preview-playback'
import { useLatestRequest } from './use-latest-request'

const TEXTS = {
  missing: '暂时没有可播放的内心小剧场',
  unavailable: '内心小剧场播放失败，请重试',
}

/** Plays what a character thinks, one thought at a time. */
export function useInnerVoicePlayback() {
  const playing = ref('')
  const starting = useLatestRequest()

  function stop(): void {
    // Nothing started from here means nothing to stop. This must be read before cancel(), which
    // sets isRunning to false.
    if (playing.value || starting.isRunning.value) stopVoicePreview()
    starting.cancel()
    playing.value = ''
  }
  onScopeDispose(stop)

  return {
    playing: readonly(playing),
    isStarting: starting.isRunning,
    isPlaying: (url: string) => isVoicePreviewPlaying(url, playing),
    toggle: (url: string) =>
      starting.run(() => toggleVoicePreview(url, playing, 'character_moment_voice', {}, TEXTS)),
    stop,
  }
}

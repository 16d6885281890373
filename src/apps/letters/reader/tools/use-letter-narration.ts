/*
 * Reads the open letter aloud through one audio element that is reused from letter to letter. A
 * tap finds the address of the recording, loads it and plays; a tap during playback or buffering
 * stops it. After each wait the code asks whether the same letter is still shown and the tap is
 * still the latest. If the character has no voice, the user can go and pick one, and the choice is
 * applied when it comes back.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { useRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import {
  applyCharacterVoiceSelection,
  openVoiceSelect,
  watchVoiceSelectionCommit,
} from '@/ui/chat/voice-selection'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { Reading } from '../use-reading'
import { codeOf } from './error-code'

/** The letter read out in the character's voice. */
export function useLetterNarration(reading: Reading, saveView: () => void) {
  const { props, scope, actions, letter, isActive, isImmersive, motion } = reading
  const { patchRouteProps } = useShellNavigation()
  const routeKey = useRouteFrameKey()
  const isPreparing = ref(false)
  const isPlaying = ref(false)
  const isBuffering = ref(false)
  const audio = new Audio()
  audio.preload = 'none'
  let fetchedUrl = ''
  /** Only the latest tap may play, pause or report. */
  let taps = 0

  const isHeard = () => isActive.value && motion.phase.value === 'opened'
  function setQuiet(): void {
    isPlaying.value = isBuffering.value = false
  }
  const listening = new AbortController()
  const on = (event: string, handle: () => void) =>
    audio.addEventListener(event, handle, { signal: listening.signal })
  on('waiting', () => (isBuffering.value = isHeard() && !audio.paused))
  on('playing', () => {
    isBuffering.value = false
    isPlaying.value = isHeard() && !audio.paused
  })
  // The state follows the element, so a pause that didn't come from stop is shown as well.
  for (const event of ['pause', 'ended', 'error', 'emptied']) on(event, setQuiet)

  function stop(): void {
    // Makes a toggle that is still waiting outdated, so that it neither plays nor reports.
    taps += 1
    // The outdated toggle skips this in its finally block, so it has to be done here.
    isPreparing.value = false
    audio.pause()
    if (audio.readyState > 0) audio.currentTime = 0
    setQuiet()
  }
  function unload(): void {
    stop()
    fetchedUrl = ''
    if (!audio.hasAttribute('src')) return
    // Removing the attribute alone doesn't let go of the recording; the load after it resets the
    // element.
    audio.removeAttribute('src')
    audio.load()
  }
  reading.onReset(unload)
  watch(isActive, (isSeen) => {
    if (!isSeen) stop()
  })
  onScopeDispose(() => {
    unload()
    listening.abort()
  })

  async function toggle(): Promise<void> {
    isImmersive.value = false
    const shown = letter.value
    if (!shown || isPreparing.value) return
    if (isPlaying.value || isBuffering.value) return stop()
    reading.errorText.value = ''
    isPreparing.value = true
    const isSameLetter = reading.mark()
    const tap = ++taps
    const isLatest = () => tap === taps && isSameLetter()
    try {
      // A request is made only when neither this visit nor the letter has an address.
      const url =
        fetchedUrl || shown.narrationUrl || (await actions.narrate(shown.letterPublicId)).narrationUrl
      if (!isSameLetter()) return
      if (!url) throw new Error('letter_narration_failed')
      // Kept even if the tap was cancelled meanwhile, so the next one needs no request.
      fetchedUrl = url
      if (!isLatest() || !isHeard()) return
      // An address already set isn't assigned again, which would load it anew; after an error a
      // fresh load is needed.
      if (audio.getAttribute('src') !== url) audio.src = url
      else if (audio.error) audio.load()
      await audio.play()
      if (isLatest() && !isHeard()) audio.pause()
    } catch (error) {
      // A stop while play is pending makes it reject, but the tap is then no longer the latest and
      // no message appears.
      if (isLatest() && isHeard()) await explain(error, shown.peerCharacterId ?? '', isLatest)
    } finally {
      if (isLatest()) isPreparing.value = false
    }
  }

  async function explain(error: unknown, characterId: string, isLatest: () => boolean): Promise<void> {
    isBuffering.value = false
    isImmersive.value = false
    const code = codeOf(error)
    if (code.includes('battery_insufficient')) return showBatteryInsufficientBanner()
    if (code.includes('letter_voice_missing')) {
      // The finally block of toggle runs only after the dialog has closed, so the preparing state
      // has to end here.
      isPreparing.value = false
      return offerVoice(characterId, isLatest)
    }
    // A browser may refuse to play when the tap lies too far back. The address is known by now, so
    // the next tap gets to play sooner.
    const isRefused = error instanceof Error && error.name === 'NotAllowedError'
    showCwGlobalToast(isRefused ? '音频已就绪，请再点一次播放' : '暂时无法朗读，请重试')
  }

  async function offerVoice(characterId: string, isLatest: () => boolean): Promise<void> {
    const isWanted = await useDialog().confirm({
      title: '配置声音',
      message: '角色还没有声音',
      confirmText: '配置声音',
      cancelText: '取消',
      overlayClass: 'la-utility-panel',
    })
    if (!isWanted || !isActive.value || !isLatest()) return
    patchRouteProps(routeKey, { voiceSetupContext: { characterId, scope: scope.value } })
    saveView()
    await openVoiceSelect(characterId)
  }

  watchVoiceSelectionCommit(routeKey, (voiceId, language, options) => {
    const asked = props.voiceSetupContext
    // The voice is applied only under the scope in which the picker was opened, so it can't land
    // on a character of another identity.
    if (!asked?.characterId || asked.scope !== scope.value) {
      const text = '身份已切换，请重新配置声音'
      showCwGlobalToast(text)
      throw new Error(text)
    }
    return applyCharacterVoiceSelection(asked.characterId, voiceId, language, options)
  })

  const isBusy = computed(() => isPreparing.value || isBuffering.value)
  const label = computed(() => {
    if (isPreparing.value) return '正在准备朗读'
    if (isBuffering.value) return '正在缓冲，停止朗读'
    return isPlaying.value ? '停止朗读' : '朗读'
  })
  return { isPreparing, isPlaying, isBusy, label, toggle, stop }
}

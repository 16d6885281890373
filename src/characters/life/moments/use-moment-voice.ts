/*
 * Opens the voice dialog and makes its one button play, stop or request the audio, depending on
 * the moment's state. A request marks the audio as processing at once, then patches in the answer
 * and schedules a poll. awaitedId links the request to the watcher below, which plays the finished
 * audio when it arrives, provided that the dialog is still open. Closing, stopping or changing the
 * record clears that link, so late audio stays silent.
 */
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { openVoiceSelect } from '@/ui/chat/voice-selection'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { innerVoiceButtonAction } from './inner-voice-view'
import {
  innerVoiceAudioNotice,
  isBatteryErrorCode,
  isInnerVoiceMissingVoice,
  isVoiceMissingCode,
  momentErrorCode,
  voiceMissingDialogOptions,
} from './moment-errors'
import { innerVoiceAudioUrl } from './moment-history'
import { isProcessingStatus } from './moment-states'
import type { MomentFeed } from './use-moment-feed'
import { OUTDATED_TEXT } from './use-moment-photo'
import { useInnerVoicePlayback } from './use-inner-voice-playback'

const BLOCKING_CODES = ['inner_voice_empty', 'character_moment_voice_empty', 'character_moment_voice_missing']

/** The inner voice of the moment that is shown, spoken in a dialog of its own. */
export function useMomentVoice(feed: MomentFeed, voiceText: () => string) {
  const { api, characterId, moment, recordId, stalled } = feed
  const task = feed.tasks.voice
  const { confirm } = useDialog()
  const playback = useInnerVoicePlayback()

  const isOpen = ref(false)
  const returnFocus = shallowRef<HTMLElement | null>(null)
  const mismatch = ref('')
  /** Asked for by the user, who hears it once it is there. */
  let awaitedId = ''

  const audio = computed(() => moment.value?.innerVoiceAudio)
  const audioUrl = computed(() => innerVoiceAudioUrl(moment.value))
  const isProcessing = computed(() => isProcessingStatus(audio.value?.status))
  const isStalled = computed(() => stalled.voice && isProcessing.value)
  // Starting playback counts as busy too, so a second press can't toggle it in between. A stalled
  // voice doesn't count, which keeps a retry possible.
  const isBusy = computed(
    () => task.isRunning.value || playback.isStarting.value || (isProcessing.value && !isStalled.value),
  )
  const isPlaying = computed(() => playback.isPlaying(audioUrl.value))
  const notice = computed(() => (isStalled.value ? '内心小剧场同步超时，请稍后重试' : mismatch.value))

  function stop(): void {
    awaitedId = ''
    playback.stop()
  }
  function close(): void {
    isOpen.value = false
    stop()
  }

  async function askForVoice(): Promise<void> {
    // The voice dialog closes first, which also stops playback, so the confirmation doesn't
    // compete with it.
    close()
    if (await confirm(voiceMissingDialogOptions())) await openVoiceSelect(characterId())
  }

  async function open(from: HTMLElement | null): Promise<void> {
    returnFocus.value = from
    if (!recordId.value) return showCwGlobalToast(OUTDATED_TEXT)
    if (!voiceText().trim()) return
    if (isInnerVoiceMissingVoice(moment.value)) return askForVoice()
    isOpen.value = true
    await act()
  }

  async function act(): Promise<void> {
    if (!isOpen.value) return
    if (!recordId.value) return showCwGlobalToast(OUTDATED_TEXT)
    // Checked before isBusy, so audio that is playing can be stopped even while a request is
    // running.
    if (isPlaying.value) return stop()
    if (isBusy.value) return
    if (isInnerVoiceMissingVoice(moment.value)) return askForVoice()
    if (innerVoiceButtonAction(moment.value, isStalled.value) === 'play') await play()
    else await request(recordId.value)
  }

  function play(): Promise<void> {
    mismatch.value = ''
    return playback.toggle(audioUrl.value)
  }

  async function request(id: string): Promise<void> {
    feed.resetPolling()
    stalled.voice = false
    mismatch.value = ''
    awaitedId = id
    // Kept so that a reply for another record can undo the 'processing' state set just below.
    // Without that, the button would stay busy for a voice that isn't known to be coming.
    const before = audio.value
    if (before)
      feed.patch({ innerVoiceAudio: { ...before, recordId: id, status: 'processing', errorCode: '' } })
    await task.run(async (isCurrent) => {
      try {
        const spoken = await api.requestVoice(characterId(), id)
        if (!isCurrent()) return
        if (spoken.recordId === id) feed.patch({ innerVoiceAudio: spoken })
        else {
          awaitedId = ''
          mismatch.value = '声音没有对上这一刻，请重试'
          // It isn't being made, as far as anybody knows.
          if (before) feed.patch({ innerVoiceAudio: before })
        }
      } catch (error) {
        if (isCurrent()) refuse(id, momentErrorCode(error) || 'character_moment_voice_failed')
      }
      // Reached after a refusal as well, because the catch block falls through. A task that is no
      // longer current patches nothing and schedules nothing.
      if (isCurrent()) feed.schedulePoll()
    })
  }

  // Ends the waiting before the patch, so the status change can't start playback. With no audio
  // record there is nothing to patch, but the battery banner or the missing-voice dialog still
  // appears.
  function refuse(id: string, errorCode: string): void {
    awaitedId = ''
    const status = BLOCKING_CODES.includes(errorCode) ? 'blocked' : 'failed'
    if (audio.value) feed.patch({ innerVoiceAudio: { ...audio.value, recordId: id, status, errorCode } })
    if (isBatteryErrorCode(errorCode)) showBatteryInsufficientBanner({ code: errorCode })
    if (isVoiceMissingCode(errorCode)) void askForVoice()
  }

  // While the awaited audio is processing, nothing happens. Its first other status clears
  // awaitedId, so automatic playback happens at most once per request, and needs 'completed', an
  // address and an open dialog. In the remaining cases a playback that is just starting is
  // stopped, as is one whose address has been replaced. An empty earlier address had nothing to
  // stop.
  watch([() => audio.value?.status, audioUrl], ([status, url], [, urlBefore]) => {
    if (awaitedId && awaitedId === recordId.value) {
      if (isProcessingStatus(status)) return
      awaitedId = ''
      if (status === 'completed' && url && isOpen.value) return void play()
    }
    const isOther = url !== urlBefore && urlBefore !== ''
    if (playback.isStarting.value || (isOther && playback.isPlaying(urlBefore))) playback.stop()
  })
  watch(recordId, () => {
    close()
    mismatch.value = ''
  })
  onScopeDispose(stop)

  return {
    audio,
    isOpen,
    returnFocus,
    isBusy,
    isPlaying,
    notice,
    canRetry: computed(() => innerVoiceButtonAction(moment.value, isStalled.value) === 'retry'),
    dialogNotice: computed(() => notice.value || innerVoiceAudioNotice(moment.value)),
    open,
    act,
    close,
    stop,
  }
}

/*
 * Plays the characters' lines in two ways: round after round by itself while the user wants that
 * and the meeting is live, or one line on a tap. The automatic loop takes the next complete round,
 * reads it line by line and waits for each voice to end; changes to the messages start it again.
 * Abandoning raises epoch, which makes a waiting loop give up. Playing a tapped line abandons the
 * loop first, so the two don't talk over each other.
 */
import { computed, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { useMe } from '@/core/root/session-lifecycle'
import { useJianmian } from '@/core/root/use-jianmian'
import { useVoiceSetup } from '@/ui/chat/use-voice-setup'
import { useDialog } from '@/ui/dialog/use-dialog'
import { useLatest } from '@/ui/loading/use-latest'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { messageOf } from '../data/meet-context'
import { isAutoVoicePlayEnabled } from '../data/meet-prefs'
import type { MeetMessageRow } from '../data/meet-rows'
import {
  isMeetVoicePlaying,
  playMeetVoiceUntilEnd,
  stopMeetVoicePlayback,
  toggleMeetVoice,
} from '../stage/meet-voice-playback'
import { nextAutoVoiceRound, spokenLinesOf } from './auto-voice-round'

const PLAY_FAILED = '语音播放失败，电池不会扣减'
const REVOICE_FAILED = '重新朗读失败，请重试'
const UNCHANGED = '音色一致，无法重新朗读'
const VOICE_MISSING = 'jianmian_voice_tts_voice_missing'

const TEXTS: readonly [code: string, text: string][] = [
  ['jianmian_voice_tts_empty_spoken_text', '这条没有可朗读的台词'],
  ['jianmian_voice_tts_ended_session', '见面已结束，无法生成语音'],
  ['jianmian_voice_tts_generation_in_progress', '语音生成中，请稍后再试'],
  ['battery_insufficient', '小电池不足'],
  ['ai_media_processor', '当前音色暂不可用，请换一个音色再试'],
  ['config_voices', '当前音色暂不可用，请换一个音色再试'],
]

/**
 * A code may stand anywhere in the message, and the first match in TEXTS wins.
 */
const failureText = (error: unknown, fallback: string): string =>
  TEXTS.find(([code]) => messageOf(error).includes(code))?.[1] ?? fallback

/** The characters' voices: a round by itself when the user likes that, or a line on a tap. */
export function useCharacterVoice(isLive: () => boolean) {
  const { state, actions } = useJianmian()
  const { user } = useMe()
  const { confirm } = useDialog()
  const promptVoiceSetup = useVoiceSetup()
  const voiceLoadingMessageId = ref('')
  const isWanted = computed(() => isAutoVoicePlayEnabled(user.value?.uiPrefs))
  // The number of the present automatic pass. A loop keeps the number it started with and is
  // outdated as soon as the two differ.
  let epoch = 0
  let isRunning = false

  const isCurrent = (pass: number): boolean => pass === epoch && isWanted.value && isLive()

  async function whileLoading<T>(messageId: string, work: () => Promise<T>): Promise<T> {
    voiceLoadingMessageId.value = messageId
    try {
      return await work()
    } finally {
      // Another line may have started loading in the meantime, and its mark must stay.
      if (voiceLoadingMessageId.value === messageId) voiceLoadingMessageId.value = ''
    }
  }

  async function readLine(messageId: string, pass: number): Promise<void> {
    // Marked before the request, not after it: a line whose voice fails would otherwise be found
    // again by readRounds without end.
    actions.markAutoVoiceMessagesHandled([messageId])
    try {
      const { voiceUrl } = await whileLoading(messageId, () => actions.generateVoiceTts(messageId))
      // Generating takes time, and the pass may have been abandoned meanwhile.
      if (!isCurrent(pass) || !voiceUrl?.trim()) return
      await playMeetVoiceUntilEnd(messageId, voiceUrl, { silentErrorToast: true })
    } catch {
      // A line without a voice is only read by eye.
    }
  }

  async function readRounds(): Promise<void> {
    // A call during a running loop can be dropped, because the loop reads the messages afresh
    // before each round.
    if (isRunning || !isWanted.value || !isLive()) return
    const pass = epoch
    isRunning = true
    while (isCurrent(pass)) {
      const { messages, autoVoiceHandledMessageIds: handled } = state.value
      const round = nextAutoVoiceRound(messages, handled)
      if (round === null) break
      for (const { messageId } of spokenLinesOf(messages, round)) {
        if (!isCurrent(pass)) break
        // Asks the state again, since handled dates from before the round and other lines may have
        // been marked since.
        if (!state.value.autoVoiceHandledMessageIds[messageId]) await readLine(messageId, pass)
      }
    }
    // After an abandon the flag may already belong to a newer loop, which this one must not mark
    // as finished.
    if (pass === epoch) isRunning = false
  }

  function abandonAutoVoice(): void {
    actions.abandonAutoVoiceAllCharacterMessages()
    // Raised before playback stops, so a loop that wakes up because of the stop already finds
    // itself outdated.
    epoch += 1
    isRunning = false
    voiceLoadingMessageId.value = ''
    stopMeetVoicePlayback()
  }

  /** What is on the screen already stays silent. */
  function begin(): void {
    if (!isWanted.value || !isLive()) return
    actions.abandonAutoVoiceAllCharacterMessages()
    void readRounds()
  }

  // Made only of the fields that decide what can be read, so the watcher reacts when a line
  // arrives, is revealed or passes its gate, but not when just its text or voice address changes.
  const spoken = computed(() =>
    state.value.messages
      .filter(({ side }) => side === 'character')
      .map((row) => [row.messageId, row.round, row.revealed, row.languageGateStatus].join(':'))
      .join(),
  )
  onMounted(() => {
    begin()
    watch(
      [isWanted, isLive, spoken] as const,
      ([wanted, live], [wasWanted, wasLive]) => {
        // Only the change from on to off abandons. Turning the preference on goes through begin,
        // which skips what is already shown; when only the meeting turns live, reading goes on
        // without skipping.
        if (!wanted || !live) {
          if ((wasWanted && !wanted) || (wasLive && !live)) abandonAutoVoice()
        } else if (!wasWanted) begin()
        else void readRounds()
      },
      { flush: 'post' },
    )
  })
  onBeforeUnmount(abandonAutoVoice)

  /** Only what was tapped last is heard, and only while the page is there. */
  const beginSpeaking = useLatest()
  async function speak(messageId: string, make: () => Promise<{ voiceUrl?: string | null }>): Promise<void> {
    const tap = beginSpeaking()
    const { voiceUrl } = await whileLoading(messageId, make)
    // The voice has been made by now, but a newer tap or a stop has taken its turn, so it isn't
    // played.
    if (tap.aborted) return
    // Thrown so that a missing address reaches the callers' catch and is reported like other
    // failures.
    if (!voiceUrl?.trim()) throw new Error('jianmian_voice_tts_missing_url')
    toggleMeetVoice(messageId, voiceUrl)
  }

  async function offerVoiceSetup({ characterId }: MeetMessageRow): Promise<void> {
    if (characterId) await promptVoiceSetup(characterId, '角色还没有声音')
  }

  async function playLine(row: MeetMessageRow): Promise<void> {
    const id = row.messageId
    if (!id) return
    // Asked before abandonAutoVoice, which stops playback. Asked later, a tap on the sounding line
    // would look like a new one and start it over instead of silencing it.
    const wasPlaying = isMeetVoicePlaying(id)
    beginSpeaking()
    abandonAutoVoice()
    if (wasPlaying) return
    // Outside a live meeting no voice is generated; a line that already has one can still be
    // heard.
    if (!isLive()) {
      if (row.voiceUrl?.trim()) toggleMeetVoice(id, row.voiceUrl)
      return
    }
    try {
      await speak(id, () => actions.generateVoiceTts(id))
    } catch (error) {
      if (messageOf(error).includes(VOICE_MISSING)) await offerVoiceSetup(row)
      else showCwGlobalToast(failureText(error, PLAY_FAILED))
    }
  }

  /** Once more, with the voice that the character has now. */
  async function revoiceLine(row: MeetMessageRow): Promise<void> {
    const id = row.messageId
    if (!id || !isLive()) return
    try {
      // Tried first without the user's consent. Only the error that asks for confirmation leads on
      // to the dialog and a second call with true; other errors end here.
      await actions.regenerateVoiceTts(id, false)
      return
    } catch (error) {
      const message = messageOf(error)
      if (message.includes('jianmian_voice_tts_settings_unchanged')) return showCwGlobalToast(UNCHANGED)
      if (message.includes(VOICE_MISSING)) return offerVoiceSetup(row)
      if (!message.includes('jianmian_voice_tts_revoice_confirmation_required')) {
        return showCwGlobalToast(failureText(error, REVOICE_FAILED))
      }
    }
    const title = '将使用当前音色重新朗读，并消耗小电池'
    // Declining ends it before the call that costs battery.
    if (!(await confirm({ title, confirmText: '确定', cancelText: '取消' }))) return
    try {
      await speak(id, () => actions.regenerateVoiceTts(id, true))
    } catch (error) {
      const message = messageOf(error)
      const isUnchanged = message.includes('jianmian_voice_tts_settings_unchanged')
      const isEmpty = message.includes('battery_insufficient')
      showCwGlobalToast(isUnchanged ? UNCHANGED : isEmpty ? '小电池不足' : REVOICE_FAILED)
    }
  }

  function stop(): void {
    // Takes a turn without using it, which outdates a tap that is still loading, so its voice
    // can't start after the stop.
    beginSpeaking()
    stopMeetVoicePlayback()
  }

  return { voiceLoadingMessageId, playLine, revoiceLine, stop }
}

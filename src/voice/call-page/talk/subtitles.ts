/*
 * Keeps the Chinese translation of the latest foreign line and shares it through a reactive
 * object. A heard line clears the old text and, where subtitles are on, starts a polling request
 * to the server; switching subtitles on starts the same request for the line remembered last. A
 * request checks around its waits whether it is still wanted, so a newer request, switching off or
 * hanging up makes it drop its answer.
 */
import { shallowReactive } from 'vue'
import { getActiveVoiceCall, type NpcUtteranceMeta } from '@/apps/chat/data/active-voice-call'
import { trimmedText } from '@/platform/read-values'
import { errorText } from '../../call/bridge/native-steps'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'

const RETRIES = 4
const RETRY_MS = 800

/** The Chinese words for what the character says in another language. */
export function createSubtitles(call: CallParts) {
  const { state, chat } = call
  const shown = shallowReactive({ translation: '' })
  /** What the character said last. */
  let line = { id: '', isForeign: false }
  let awaited = ''

  async function translate(id: string): Promise<void> {
    if (!id || !state.zhSubtitleOn) return
    // The id asked for last wins: an earlier loop that is still waiting sees the difference in
    // isWanted and ends without writing.
    awaited = id
    shown.translation = ''
    const isWanted = () => awaited === id && state.zhSubtitleOn && !state.hangingUp
    try {
      // The first try goes out at once and up to four follow, each 800 ms after a pending answer,
      // so there are five requests at most.
      for (let tries = 0; tries <= RETRIES; tries += 1) {
        if (tries) await new Promise((resolve) => setTimeout(resolve, RETRY_MS))
        if (!isWanted()) return
        const { status, zhTranslation } = await chat.requestVoiceCallChineseCompanion(id)
        if (!isWanted()) return
        if (status === 'ready' && zhTranslation) shown.translation = zhTranslation
        // Only a pending answer is worth another try; ready, with or without a text, ends the loop
        // like any other status.
        if (status !== 'pending') return
      }
    } catch (error) {
      logCallStep('zhSubtitle.fail', { utteranceUuid: id, err: errorText(error) }, 'warn')
    }
  }

  return {
    shown,
    hearLine({
      utteranceUuid,
      languageGateRequired,
    }: Partial<Record<keyof NpcUtteranceMeta, unknown>>): void {
      shown.translation = ''
      line = { id: trimmedText(utteranceUuid), isForeign: languageGateRequired === true }
      call.idle.mark()
      // The active call's own setting goes first; the page's state fills in when there is no
      // active call or it holds no setting.
      const isOn = getActiveVoiceCall()?.zhSubtitleEnabled ?? state.zhSubtitleOn
      if (isOn && line.isForeign) void translate(line.id)
    },
    toggle(): void {
      const { hangingUp, phase, translationAvailable } = state
      if (hangingUp || phase === 'ended' || !translationAvailable) return
      state.zhSubtitleOn = !state.zhSubtitleOn
      call.talk.shareSubtitles()
      if (!state.zhSubtitleOn) shown.translation = ''
      else if (line.isForeign && !shown.translation) void translate(line.id)
      logCallStep('translate.toggle', { on: state.zhSubtitleOn, phase })
    },
  }
}

export type Subtitles = ReturnType<typeof createSubtitles>

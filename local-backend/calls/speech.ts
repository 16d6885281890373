/*
 * Lets the character say a line in a running call. After a short delay `speak` gathers the chat
 * and the call's earlier lines, has a reply written, records it in the call and sends it to the
 * user's app as a command with the text and voice settings.
 */
import { randomUUID } from 'node:crypto'
import { CHAT_APP } from '../chat/delivery'
import { messagesIn } from '../chat/records'
import { voiceIdOf } from '../chat/voices'
import type { Backend } from '../context'
import { speedOfVoice } from '../voices/records'
import { writeReply, writesForeignLanguage } from '../writer'
import { callOf, peerOf, type Call } from './records'

const THINKS_MS = 900

/** The character answers what was said last, or begins to talk when no turn is given. */
export function speak(backend: Backend, call: Call, said: string[], sessionTurnId?: string): void {
  backend.later(THINKS_MS, () => {
    // The call may have ended, or given way to another, during the delay. Comparing the object
    // itself keeps an old timer from talking into a new call.
    if (call.isQuiet || callOf(backend, call.userId) !== call) return
    const speaker = peerOf(backend, call)
    const isForeign = writesForeignLanguage(speaker)
    // What was written before the call is known in it.
    const written = messagesIn(backend, call.conversationLocalId).filter(({ isRevoked }) => !isRevoked)
    // Messages with no sender, such as the call's own tip, belong to neither side and drop out.
    const by = (isTheirs: boolean) =>
      written
        .filter(({ senderVirtualAccountId: sender }) => sender && (sender === call.peerAccount) === isTheirs)
        .map(({ body }) => body)
    const bubbles = writeReply(speaker, {
      said: [...by(false), ...said],
      answered: [...by(true), ...call.lines.map(({ text }) => text)],
    })
    // Bubbles become one spoken line; a comma right after a closing mark is removed, so “在呢。” and
    // “你呢” give “在呢。你呢”.
    const text = isForeign ? bubbles.join(' ') : bubbles.join('，').replace(/([？！。…])，/g, '$1')
    const utteranceId = randomUUID()
    call.lines.push({ id: utteranceId, text })
    backend.state.changed()
    backend.hub.command(call.userId, {
      appId: CHAT_APP,
      commandType: `${CHAT_APP}.voice_call_npc_utterance`,
      payload: {
        voiceCallId: call.voiceCallId,
        text,
        utteranceId,
        utteranceUuid: utteranceId,
        ...(sessionTurnId
          ? { deliveryMode: 'reactive', sessionTurnId, generationId: `reactive:${sessionTurnId}` }
          : { deliveryMode: 'proactive', generationId: `proactive:${utteranceId}` }),
        languageGateRequired: isForeign,
        ttsScript: text,
        ttsVoiceId: voiceIdOf(speaker),
        ttsLanguage: isForeign ? 'en' : 'zh',
        ttsEmotion: 'neutral',
        ttsModel: 'local',
        ttsSpeed: speedOfVoice(backend, call.userId, voiceIdOf(speaker)),
        ttsVolume: 1,
      },
    })
  })
}

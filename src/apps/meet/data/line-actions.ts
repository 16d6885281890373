/*
 * Has a line voiced or translated and merges the answer into its row in the store. Voice calls
 * patch the row straight from the returned message. A translation may still be under way when it
 * is asked for, and is then polled until it is ready, has failed or has run out of time. A
 * separate map in the store records which lines are done with automatic voice.
 */
import type { MeetContext } from './meet-context'
import type { MeetCompanionStatus, MeetMessageDto } from './meet-records'
import { buildMeetRow } from './meet-rows'
import { pause } from './message-actions'

const COMPANION_POLL_MS = 1500
/**
 * If every answer came instantly, asks would fall at 0, 1.5, 3 seconds and so on; the 60th, at
 * 88.5 seconds, is the last, as another pause would reach 90.
 */
const COMPANION_WAIT_MS = 90_000

/** A line's voice and its translation. */
export function lineActions({ store, api }: MeetContext) {
  function patchMessageFromTtsDto(item: MeetMessageDto): void {
    const messageId = item.messageId.trim()
    const { messages } = store.getState()
    // The row may have left the window while the voice was being made; it is not added again.
    if (!messages.some((row) => row.messageId === messageId)) return
    // The row keeps its own revealed state, so a new voice does not change whether the text is
    // shown.
    store.update({
      messages: messages.map((row) =>
        row.messageId === messageId
          ? buildMeetRow({ ...item, messageId }, { existing: row, revealed: row.revealed })
          : row,
      ),
    })
  }

  async function generateVoiceTts(messageId: string): Promise<MeetMessageDto> {
    const item = await api.generateVoiceTts(messageId)
    patchMessageFromTtsDto(item)
    return item
  }

  async function regenerateVoiceTts(messageId: string, confirmed = false): Promise<MeetMessageDto> {
    const item = await api.regenerateVoiceTts(messageId, confirmed)
    patchMessageFromTtsDto(item)
    return item
  }

  function markAutoVoiceMessagesHandled(messageIds: readonly string[]): void {
    const handled = store.getState().autoVoiceHandledMessageIds
    // Ids are trimmed, and blank or already marked ones fall out; if none are left, the store is
    // not updated.
    const added = messageIds.map((id) => id.trim()).filter((id) => id && !handled[id])
    if (!added.length) return
    const marks = Object.fromEntries(added.map((id) => [id, true as const]))
    store.update({ autoVoiceHandledMessageIds: { ...handled, ...marks } })
  }

  function abandonAutoVoiceAllCharacterMessages(): void {
    const spoken = store.getState().messages.filter(({ side }) => side === 'character')
    markAutoVoiceMessagesHandled(spoken.map(({ messageId }) => messageId))
  }

  function applyChineseCompanionTranslation(messageId: string, zhTranslation: string): void {
    store.update({
      messages: store
        .getState()
        .messages.map((row) => (row.messageId === messageId ? { ...row, zhTranslation } : row)),
    })
  }

  async function waitForChineseCompanion(messageId: string): Promise<MeetCompanionStatus> {
    const deadline = Date.now() + COMPANION_WAIT_MS
    for (;;) {
      // The row is looked at before each ask, because the translation may have reached the store
      // by another way.
      const row = store.getState().messages.find((each) => each.messageId === messageId)
      if (row?.zhTranslation?.trim()) return { status: 'ready', zhTranslation: row.zhTranslation }
      // A failed call counts as no answer, so one network error costs a pause and not the whole
      // wait.
      const answer = await api.getChineseCompanionStatus(messageId).catch(() => null)
      // 'ready' without a text is not accepted as an answer; polling goes on.
      const isReady = answer?.status === 'ready' && answer.zhTranslation
      if (answer && (isReady || answer.status === 'failed' || answer.status === 'idle')) return answer
      if (Date.now() + COMPANION_POLL_MS >= deadline) return { status: 'failed', zhTranslation: null }
      await pause(COMPANION_POLL_MS)
    }
  }

  async function requestChineseCompanion(messageId: string): Promise<'ready'> {
    const id = messageId.trim()
    if (!id) throw new Error('messageId required')
    const first = await api.requestChineseCompanion(id)
    const answer = first.status === 'pending' ? await waitForChineseCompanion(id) : first
    // Every outcome but a translation with text becomes an error that carries the status, such as
    // chinese_companion_idle.
    if (answer.status !== 'ready' || !answer.zhTranslation) {
      throw new Error(`chinese_companion_${answer.status}`)
    }
    applyChineseCompanionTranslation(id, answer.zhTranslation)
    return 'ready'
  }

  return {
    generateVoiceTts,
    regenerateVoiceTts,
    patchMessageFromTtsDto,
    markAutoVoiceMessagesHandled,
    abandonAutoVoiceAllCharacterMessages,
    requestChineseCompanion,
    waitForChineseCompanion,
    applyChineseCompanionTranslation,
  }
}

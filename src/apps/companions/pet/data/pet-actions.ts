/*
 * Keeps the pet's speaker, messages and unread count for one mask, and sends taps, reads and
 * speaker changes as signals. Methods that wait take the mask beforehand and hand it to write, so
 * that a late answer doesn't land with another mask. Tapping and marking as read show their effect
 * first and take it back if the signal fails.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import type { PetApi } from './pet-api'
import {
  inOrder,
  KEPT_MESSAGES,
  peekAt,
  PET_INITIAL_STATE,
  THINKING_MS,
  unreadOf,
  type PetState,
} from './pet-state'

/** What the floating pet says, and who it is. */
export class PetActions {
  constructor(
    private readonly signal: Pick<SignalSubmitter, 'submit'>,
    private readonly store: MiniAppStore<PetState>,
    private readonly api: PetApi,
  ) {}

  async setMask(maskCharacterId: string | null): Promise<void> {
    const { maskCharacterId: before, enabled } = this.store.getState()
    if (before === maskCharacterId) return
    // enabled is the one field carried over; the rest starts from the initial state for the new
    // mask.
    this.store.update({ ...PET_INITIAL_STATE, enabled, maskCharacterId })
    if (maskCharacterId) await this.refresh()
  }

  setEnabled(enabled: boolean): void {
    this.store.update({ enabled })
  }

  async refresh(): Promise<void> {
    const mask = this.store.getState().maskCharacterId
    if (!mask) return
    this.write(mask, { loading: true, lastError: null })
    try {
      this.write(mask, { ...(await this.fetchAll(mask)), loading: false })
    } catch (error) {
      this.write(mask, { loading: false, lastError: textOfError(error) })
      throw error
    }
  }

  /** Also finds out whether the pet has spoken while nobody was connected. */
  async refreshSilently(): Promise<void> {
    const mask = this.store.getState().maskCharacterId
    if (!mask) return
    const found = await this.fetchAll(mask)
    // Taken after the fetch, so a message that was added during it doesn't count as new; one that
    // does ends the thinking.
    const known = new Set(this.store.getState().messages.map(({ messageId }) => messageId))
    const hasSpoken = found.messages.some(({ messageId }) => !known.has(messageId))
    this.write(mask, { ...found, ...(hasSpoken && { thinking: null }) })
  }

  /** Asks the pet to speak; null while it is about to. */
  async tap(clientEventId?: string): Promise<SignalAck | null> {
    const mask = this.mask()
    if (this.store.getState().thinking) return null
    // This object also serves as a token: stopThinking clears only this one, not a later tap's.
    const thinking = { expiresAt: Date.now() + THINKING_MS }
    this.write(mask, { thinking })
    const stopThinking = () => {
      if (this.store.getState().thinking === thinking) this.write(mask, { thinking: null })
    }
    try {
      const ack = await this.send('pet.tap', {}, clientEventId)
      // Thinking goes on only after an ack that has a factId or is marked deduped; any other ends
      // it at once.
      if (!ack.factId && !ack.deduped) stopThinking()
      return ack
    } catch (error) {
      stopThinking()
      throw error
    }
  }

  /** Shows the oldest unread line. False when there is none. */
  async consumeNextUnread(clientEventId?: string): Promise<boolean> {
    const { maskCharacterId, messages } = this.store.getState()
    const [next] = unreadOf(messages)
    if (!maskCharacterId || !next) return false
    this.store.update({ peek: peekAt(next) })
    // When this fails the message becomes unread again, so a later call can show it once more. The
    // line has been shown by then, hence true.
    await this.markMessageRead(next.messageId, clientEventId).catch(() => undefined)
    return true
  }

  bind(petCharacterId: string, clientEventId?: string): Promise<SignalAck> {
    return this.changeSpeaker('pet.bind', { petCharacterId }, clientEventId)
  }

  unbind(clientEventId?: string): Promise<SignalAck> {
    return this.changeSpeaker('pet.unbind', {}, clientEventId)
  }

  async markMessageRead(messageId: string, clientEventId?: string): Promise<void> {
    const mask = this.mask()
    // Undefined for a message that isn't in the list; the signal is sent all the same.
    const before = this.store.getState().messages.find((message) => message.messageId === messageId)
    const put = (change: object) => {
      const { messages } = this.store.getState()
      const changed = messages.map((each) => (each.messageId === messageId ? { ...each, ...change } : each))
      // Counted from the current list rather than lowered by one: with three unread, reading one
      // leaves 2.
      this.write(mask, { messages: changed, unreadCount: unreadOf(changed).length })
    }
    if (before?.status === 'unread') put({ status: 'read', readAt: new Date().toISOString() })
    try {
      await this.send('pet.message_read', { messageId }, clientEventId)
    } catch (error) {
      // Puts back just these two fields, in the list as it is by now.
      if (before) put({ status: before.status, readAt: before.readAt })
      this.write(mask, { lastError: textOfError(error) })
      throw error
    }
  }

  private async changeSpeaker(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    // Called for its throw alone: without a mask nothing is sent.
    this.mask()
    const ack = await this.send(kind, payload, clientEventId)
    // The signal has gone through by now, so a failed refresh shows in lastError but doesn't make
    // the change fail.
    await this.refresh().catch(() => undefined)
    return ack
  }

  private async fetchAll(mask: string): Promise<Pick<PetState, 'speaker' | 'messages' | 'unreadCount'>> {
    // One failing request fails all three, so a partial result never reaches the store.
    const [speaker, messages, unreadCount] = await Promise.all([
      this.api.fetchSpeaker(mask),
      this.api.fetchMessages(mask, KEPT_MESSAGES),
      this.api.fetchUnreadCount(mask),
    ])
    return { speaker, messages: inOrder(messages), unreadCount }
  }

  /** Nothing of one identity's pet reaches the next. */
  private write(mask: string, change: Partial<PetState>): void {
    if (this.store.getState().maskCharacterId === mask) this.store.update(change)
  }

  private mask(): string {
    const { maskCharacterId } = this.store.getState()
    if (!maskCharacterId) throw new Error('no mask')
    return maskCharacterId
  }

  private send(kind: string, payload: object, clientEventId?: string): Promise<SignalAck> {
    return this.signal.submit('corvanepet', kind, payload, clientEventId)
  }
}

const textOfError = (error: unknown): string => (error instanceof Error ? error.message : String(error))

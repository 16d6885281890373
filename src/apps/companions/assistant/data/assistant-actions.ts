/*
 * Keeps the open conversation's messages in step with the server while sends, reads and deletions
 * overlap. A sent message is shown at once under a local id and stays in onTheirWay until submit
 * settles; reads add those waiting ones to the server's list. The counters reads and arrivals tell
 * each side that the other finished meanwhile, so that the list is read again instead of losing or
 * doubling a message. Writes that follow a request go through writer, which drops them once
 * another conversation is open.
 */
import type { MiniAppStore } from '@/core/app-store'
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import type { SignalAck } from '@/core/gateway/signal-types'
import { createSendIds } from '@/platform/send-ids'
import type { AssistantApi } from './assistant-api'
import {
  ASSISTANT_INITIAL_STATE,
  inOrder,
  type AssistantMessage,
  type AssistantState,
} from './assistant-state'

const APP_ID = 'zovadudureveviv'

/** The talk with the assistant, one for each identity that the user acts as. */
export class AssistantActions {
  private readonly ids = createSendIds()
  /**
   * Holds the very objects that stand in the store's list; fetchMessages finds them by identity,
   * so a copy wouldn't be recognised.
   */
  private readonly onTheirWay = new Set<AssistantMessage>()
  private reads = 0
  private arrivals = 0

  constructor(
    private readonly signal: Pick<SignalSubmitter, 'submit'>,
    private readonly store: MiniAppStore<AssistantState>,
    private readonly api: AssistantApi,
  ) {}

  async setConversation(conversationLocalId: string | null): Promise<void> {
    if (this.store.getState().conversationLocalId === conversationLocalId) return
    // Everything is reset before reading, so nothing of the former conversation shows during the
    // wait; null leaves it empty.
    this.store.update({ ...ASSISTANT_INITIAL_STATE, conversationLocalId })
    if (conversationLocalId) await this.refresh()
  }

  async refresh(limit = 50): Promise<void> {
    const write = this.writer()
    write({ loading: true, lastError: null })
    try {
      write({ messages: await this.fetchMessages(limit), loading: false, isLoaded: true })
    } catch (error) {
      write({ loading: false, lastError: textOfError(error) })
      throw error
    }
  }

  async refreshSilently(limit = 50): Promise<void> {
    // A failed read changes nothing in the store and only reaches the caller.
    const write = this.writer()
    write({ messages: await this.fetchMessages(limit), isLoaded: true, lastError: null })
  }

  async sendMessage(given: string, clientEventId?: string): Promise<SignalAck> {
    const text = given.trim()
    if (!text) throw new Error('text required')
    const { conversationLocalId } = this.store.getState()
    if (!clientEventId) {
      // Without an id the method calls itself once more with one from ids.send; nothing is shown
      // before that.
      return this.ids.send([conversationLocalId, text], (id) => this.sendMessage(text, id))
    }
    const write = this.writer()
    const message: AssistantMessage = {
      messageId: `local:${clientEventId}`,
      side: 'user',
      text,
      clientEventId,
      ticketId: null,
      createdAt: new Date().toISOString(),
    }
    write({ messages: [...this.store.getState().messages, message], lastError: null })
    this.onTheirWay.add(message)
    const readsBefore = this.reads
    try {
      const options = { mode: 'resilient' } as const
      const ack = await this.signal.submit(APP_ID, `${APP_ID}.user_message`, { text }, clientEventId, options)
      // From here on a read no longer keeps the local copy, so the refresh below leaves just the
      // server's.
      this.onTheirWay.delete(message)
      this.arrivals++
      // A list that was read meanwhile may have it a second time.
      const isStillOpen = this.store.getState().conversationLocalId === conversationLocalId
      if (isStillOpen && this.reads !== readsBefore) this.refreshSilently().catch(() => undefined)
      return ack
    } catch (error) {
      this.onTheirWay.delete(message)
      // What came meanwhile stays.
      const messages = this.store.getState().messages.filter((each) => each !== message)
      write({ messages, lastError: textOfError(error) })
      throw error
    }
  }

  async deleteMessage(messageId: string): Promise<void> {
    const { messages } = this.store.getState()
    const removed = messages.filter((message) => message.messageId === messageId)
    await this.removeAtOnce(removed, () => this.api.deleteMessage(messageId))
  }

  async startAutoSession(clientEventId?: string): Promise<SignalAck> {
    const write = this.writer()
    try {
      return await this.signal.submit(APP_ID, `${APP_ID}.auto_session_request`, {}, clientEventId)
    } catch (error) {
      write({ lastError: textOfError(error) })
      throw error
    }
  }

  async clearAll(): Promise<void> {
    const { messages } = this.store.getState()
    // Not brought back when the server refuses, unlike the messages.
    this.store.update({ thinkingTicketId: null })
    await this.removeAtOnce(messages, () => this.api.clearAll())
  }

  /** What the server has, and what it hasn't been told yet. */
  private async fetchMessages(limit: number): Promise<AssistantMessage[]> {
    // Compared after the read: a message acknowledged in between has left onTheirWay and may not
    // be in the answer yet, so it would vanish. The read is repeated until no arrival falls into
    // it.
    const arrivalsBefore = this.arrivals
    const found = await this.api.fetchMessages(limit)
    // One that arrived meanwhile may be missing.
    if (this.arrivals !== arrivalsBefore) return this.fetchMessages(limit)
    this.reads++
    const waiting = this.store.getState().messages.filter((message) => this.onTheirWay.has(message))
    return inOrder([...found, ...waiting])
  }

  /** They go at once and come back, beside whatever is new, when the server refuses. */
  private async removeAtOnce(removed: AssistantMessage[], send: () => Promise<unknown>): Promise<void> {
    const write = this.writer()
    // Worked out anew at each call, so messages that came during the request are kept when the
    // removed ones return.
    const others = () => this.store.getState().messages.filter((message) => !removed.includes(message))
    write({ messages: others() })
    try {
      await send()
    } catch (error) {
      write({ messages: inOrder([...others(), ...removed]), lastError: textOfError(error) })
      throw error
    }
  }

  /** Writes as long as the same conversation is open: a late answer belongs to nobody else. */
  private writer(): (change: Partial<AssistantState>) => void {
    // Remembered at the call, so writer has to be called before the first await.
    const { conversationLocalId } = this.store.getState()
    return (change) => {
      if (this.store.getState().conversationLocalId === conversationLocalId) this.store.update(change)
    }
  }
}

const textOfError = (error: unknown): string => (error instanceof Error ? error.message : String(error))

import type { Ref } from 'vue'
import type { MessageActions } from '../message-menu/use-message-actions'
import type { RoomLook } from '../look/use-room-look'
import type { RoomFacts } from '../page/use-room-conversation'
import type { RoomComposer } from '../use-room-composer'
import type { RoomTranslation } from '../use-room-translation'
import type { ChatBubbleBlock, ChatBubbleMessage } from '../../data/rules/bubble-blocks'
import type { BubbleEvents } from '../contracts'

/** What the message list asks of its room. */
export interface MessageHost {
  room: RoomFacts
  look: RoomLook
  composer: RoomComposer
  actions: MessageActions
  translation: RoomTranslation
  /** Bubbles that play their entrance. */
  popInIds: Readonly<Ref<ReadonlySet<string>>>
  /** The message on which the chat was opened, while it flashes. */
  highlightId: Readonly<Ref<string>>
  /** Photos that are being sent again, and the clock by which that is timed. */
  resendingIds: Readonly<Ref<ReadonlySet<string>>>
  now: Readonly<Ref<number>>
  requestVoiceTts(messageId: string): Promise<string>
  unblock(): void
  noteAvatarError(block: ChatBubbleBlock): void
  openVoiceMemo(message: ChatBubbleMessage): void
  openCallRecording(message: ChatBubbleMessage): void
  on: { [Name in keyof BubbleEvents]?: (...payload: BubbleEvents[Name]) => void }
}

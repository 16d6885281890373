/*
 * Decides what the user may do with one message and turns the answer into menu entries.
 * `capabilitiesOfMessage` works out a flag for each action from the message and its surroundings,
 * and `messageActionMenuItems` picks the matching rows of the fixed table. The functions hold no
 * state; what changes with the room comes in through `MessageSurroundings`.
 */
import { trimmedText } from '@/platform/read-values'
import type { CwContextMenuAction } from '@/ui/components/use-context-menu'
import { canSwitchLensOnChatPhoto } from '../../lenses/can-switch-lens'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isImageResendFresh } from '../../data/rules/npc-image-rules'
import { isVoiceCallTipEnded, isVoiceCallTipMessage } from '../../data/rules/voice-call-tips'
import { isVoiceMemoMessage } from '../../data/rules/voice-memo'
import { isCompletedNpcImage } from '../bubbles/npc-image-rules'
import { isNonContentMessage } from './is-non-content-message'

/**
 * The order here is the order in the menu. The literal keys also make up `MessageAction`, so a new
 * row needs a handler wherever a record over all actions is built.
 */
const MENU_ITEMS = [
  { key: 'switch-lens', label: '切换镜头', icon: 'camera-rotate' },
  { key: 'resend-image', label: '重新发送照片', icon: 'camera' },
  { key: 'regenerate', label: '重新生成', icon: 'arrows-clockwise' },
  { key: 'revoice', label: '重新朗读', icon: 'speaker-high' },
  { key: 'translate', label: '翻译', icon: 'globe' },
  { key: 'hide-translation', label: '取消翻译', icon: 'globe' },
  { key: 'copy', label: '复制', icon: 'copy' },
  { key: 'collect', label: '收藏', icon: 'notebook' },
  { key: 'quote', label: '引用', icon: 'chat-teardrop-text' },
  { key: 'edit', label: '编辑', icon: 'pencil-simple' },
  { key: 'recall', label: '撤回', icon: 'arrow-u-up-left' },
  { key: 'delete', label: '删除', icon: 'trash', danger: true },
] as const satisfies readonly CwContextMenuAction[]

export type MessageAction = (typeof MENU_ITEMS)[number]['key']
/**
 * A key that is absent counts as not allowed.
 */
export type MessageActionCapabilities = Partial<Record<MessageAction, boolean>>

/** What the room knows beside the message. */
export interface MessageSurroundings {
  isReadOnly: boolean
  myCharacterId: string | null
  /** The reply that may be written anew, if any. */
  regenerableId: string | null
  /** By message id. */
  isRecalled(id: string): boolean
  isResending(id: string): boolean
  isTranslated(id: string): boolean
  canCollect(message: ChatMessage): boolean
}

/** What can be done with a message. Only reading and copying is left where nothing may be changed. */
export function capabilitiesOfMessage(
  message: ChatMessage,
  surroundings: MessageSurroundings,
): MessageActionCapabilities {
  const { id, messageKind: kind, metadata, side, senderCharacterId } = message
  const { isReadOnly, myCharacterId } = surroundings
  const canChange = !isReadOnly
  // Either the room has just asked for the photo, or the metadata tells of a resend that is still
  // fresh.
  const isResending = surroundings.isResending(id) || isImageResendFresh(metadata)
  const collect = !isResending && surroundings.canCollect(message)
  // Calls and memos leave here, so none of the rules below reach them. A call that still rings
  // gives no entry at all.
  if (isVoiceCallTipMessage(message)) return { delete: canChange && isVoiceCallTipEnded(message) }
  if (isVoiceMemoMessage(message)) return { collect, delete: canChange }

  // Recalled either by the record or, ahead of it, by the room's own set.
  const isThere = !message.isRevoked && !surroundings.isRecalled(id)
  const isTranslated = surroundings.isTranslated(id)
  const hasText = message.body.trim() !== ''
  // Includes `isThere`, so whatever is tied to a kind also vanishes once the message is recalled.
  const isOneOf = (...kinds: string[]) => isThere && kinds.includes(kind)
  // Translation is offered when it may be requested or when a stored one can be shown again.
  // Recalling needs a known character of the user, and a message without a sender counts as that
  // character's. Deleting asks for `canChange` alone, so a recalled message can still be removed.
  return {
    'switch-lens': isThere && canSwitchLensOnChatPhoto(message, isReadOnly || isResending),
    'resend-image': canChange && message.canResendNpcImage === true && !isResending,
    regenerate: canChange && id === surroundings.regenerableId && !isCompletedNpcImage(message),
    revoice: canChange && side === 'npc' && isOneOf('voice'),
    translate:
      canChange &&
      side === 'npc' &&
      isOneOf('text', 'voice', 'quote') &&
      !isTranslated &&
      (message.canRequestZhTranslation === true || trimmedText(message.zhTranslation) !== ''),
    'hide-translation': isThere && isTranslated,
    copy: isOneOf('text', 'quote', 'voice') && hasText,
    collect: isThere && collect,
    quote: canChange && isOneOf('text', 'quote', 'voice'),
    // The user may also put other words into a character's mouth.
    edit: canChange && isOneOf('text', 'quote') && hasText,
    recall:
      canChange &&
      side === 'user' &&
      myCharacterId !== null &&
      (senderCharacterId ?? myCharacterId) === myCharacterId &&
      isOneOf('text', 'quote', 'image', 'voice', 'sticker'),
    delete: canChange,
  }
}

export function messageActionMenuItems(capabilities: MessageActionCapabilities): CwContextMenuAction[] {
  return MENU_ITEMS.filter(({ key }) => capabilities[key])
}

/** The character's message that the conversation ends with, when it does. */
export function lastNpcMessageId(messages: readonly ChatMessage[]): string | null {
  // Events and handwritten letters are passed over: after a reply, a call's tip and a pat, the
  // reply is still found.
  const last = messages.findLast(
    (message) => !isNonContentMessage(message) && message.messageKind !== 'handwritten_letter',
  )
  // Null for an empty list too, and when the user spoke last.
  return last?.side === 'npc' ? last.id : null
}

import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { lensEffectFor } from '../domains/image-lenses'
import { ApiFailure } from '../http'
import { captionOf } from '../writer'
import { PHOTOS } from '../people/photos'
import { topicOf } from '../people/topics'
import { deliver, pushUpdate } from './delivery'
import { selfieKey } from './photo-files'
import { messagesIn, type Conversation, type StoredMessage } from './records'

const TAKING_MS = 6000
/** A resend that never finished counts as lost after this time. */
const RESEND_WINDOW_MS = 180_000
const CONFIRM_SAME = 'wechat_npc_image_resend_confirm_same'
const CONFIRM_LENS = 'wechat_npc_image_resend_confirm_lens'

/** The wish to see the character. */
const SELF = /自拍|看看你|你的(?:照片|样子)|长什么样|爆照|selfie|of you|see you|your (?:face|photo)/i

export const asksForPhoto = (text: string): boolean => topicOf(text) === 'askPhoto'

/** The message comes at once, its picture some seconds later. */
export function sendPhoto(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
  wish: string,
): StoredMessage {
  const sent = messagesIn(backend, conversation.conversationLocalId).filter(
    ({ messageKind, senderVirtualAccountId: sender }) =>
      messageKind === 'image' && sender === speaker.virtualAccountId,
  )
  const photo = nextPhoto(speaker, sent, SELF.test(wish))
  const message = deliver(backend, conversation, {
    senderVirtualAccountId: speaker.virtualAccountId,
    messageKind: 'image',
    body: photo.caption,
    metadata: { imageShot: photo.caption, imageGenerateStatus: 'processing', photo: photo.key },
    canResendNpcImage: false,
  })
  backend.later(TAKING_MS, () => develop(backend, conversation, message))
  return message
}

/** Taken again only after the user has agreed; the answer says that it is under way. */
export function resendPhoto(
  backend: Backend,
  conversation: Conversation,
  message: StoredMessage,
  { confirmed, confirmCode }: { confirmed: boolean; confirmCode: string },
): StoredMessage {
  const { metadata } = message
  if (message.messageKind !== 'image' || !metadata?.imageGenerateStatus) {
    throw new ApiFailure(400, 'npc_image_generate_disabled')
  }
  const startedAt = Date.parse(String(metadata.imageResendStartedAt ?? ''))
  if (metadata.imageResendStatus === 'processing' && Date.now() - startedAt < RESEND_WINDOW_MS) {
    throw new ApiFailure(409, 'wechat_npc_image_resend_in_progress')
  }
  const question = lensOf(metadata.imageUrl) === lensFor(backend, message) ? CONFIRM_SAME : CONFIRM_LENS
  if (!confirmed || confirmCode !== question) throw new ApiFailure(409, question)
  message.metadata = {
    ...metadata,
    imageResendStatus: 'processing',
    imageResendStartedAt: new Date().toISOString(),
    imageResendRequestId: randomUUID(),
  }
  backend.state.changed()
  backend.later(TAKING_MS, () => develop(backend, conversation, message))
  return message
}

/** Photos that were being taken when the server stopped. */
export function resumePhotos(backend: Backend, conversation: Conversation, messages: StoredMessage[]): void {
  for (const message of messages.filter(isBeingTaken)) {
    backend.later(TAKING_MS, () => develop(backend, conversation, message))
  }
}

function isBeingTaken({ metadata }: StoredMessage): boolean {
  return [metadata?.imageGenerateStatus, metadata?.imageResendStatus].includes('processing')
}

function develop(backend: Backend, conversation: Conversation, message: StoredMessage): void {
  if (!isBeingTaken(message)) return
  const {
    imageResendStatus: _status,
    imageResendStartedAt: _at,
    imageResendRequestId: _id,
    ...metadata
  } = message.metadata ?? {}
  message.metadata = {
    ...metadata,
    imageGenerateStatus: 'completed',
    // Its own address each time, or the browser would show the old picture.
    imageUrl: `/media/images/generate/${photoOf(message)}.svg?v=${randomUUID().slice(0, 8)}&lens=${lensFor(backend, message)}`,
  }
  message.canResendNpcImage = true
  pushUpdate(backend, conversation, message)
}

/** The lens that the sender's camera has on now. */
function lensFor(backend: Backend, { senderVirtualAccountId }: StoredMessage) {
  const sender = findByVirtualAccount(backend, senderVirtualAccountId ?? '')
  return lensEffectFor(backend, sender?.id ?? '')
}

/** The one that a photo was taken with. */
function lensOf(imageUrl: unknown): string {
  return /[?&]lens=(\w+)/.exec(String(imageUrl))?.[1] ?? 'natural'
}

/** The same picture once more, when it is taken again. */
function photoOf({ metadata }: StoredMessage): string {
  const taken = /generate\/([\w-]+)\.svg/.exec(String(metadata?.imageUrl))?.[1]
  return taken ?? String(metadata?.photo ?? PHOTOS[0]!.key)
}

/** Themselves, when they are asked for that or haven't been seen yet; else what they see. */
function nextPhoto(speaker: CharacterRecord, sent: StoredMessage[], wantsFace: boolean) {
  const shown = sent.map(photoOf)
  const selfies = shown.filter((key) => key.startsWith('self-')).length
  if (wantsFace || !selfies) {
    const caption = captionOf(
      speaker,
      sent.map(({ body }) => body),
    )
    return { key: selfieKey(speaker.id, selfies), caption }
  }
  const views = PHOTOS.filter(({ by }) => !by || by === speaker.manner)
  const unseen = views.filter(({ key }) => !shown.includes(key))
  const from = unseen.length ? unseen : views
  return from[Math.floor(Math.random() * from.length)]!
}

import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { lensEffectFor } from '../domains/image-lenses'
import { ApiFailure } from '../http'
import { PHOTOS } from '../people/photos'
import { deliver, pushUpdate } from './delivery'
import type { Conversation, StoredMessage } from './records'

const TAKING_MS = 6000
/** A resend that never finished counts as lost after this time. */
const RESEND_WINDOW_MS = 180_000
const CONFIRM_SAME = 'wechat_npc_image_resend_confirm_same'
const CONFIRM_LENS = 'wechat_npc_image_resend_confirm_lens'

export function asksForPhoto(text: string): boolean {
  return /照片|自拍|拍(一?张|给我|个照)|photo|picture|selfie/i.test(text)
}

/** The message comes at once, its picture some seconds later. */
export function sendPhoto(
  backend: Backend,
  conversation: Conversation,
  speaker: CharacterRecord,
): StoredMessage {
  const photo = nextPhoto()
  const message = deliver(backend, conversation, {
    senderVirtualAccountId: speaker.virtualAccountId,
    messageKind: 'image',
    body: photo.caption,
    metadata: { imageShot: photo.caption, imageGenerateStatus: 'processing' },
    canResendNpcImage: false,
  })
  backend.later(TAKING_MS, () => develop(backend, conversation, message, photo.key))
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
  backend.later(TAKING_MS, () => develop(backend, conversation, message, nextPhoto().key))
  return message
}

/** Photos that were being taken when the server stopped. */
export function resumePhotos(backend: Backend, conversation: Conversation, messages: StoredMessage[]): void {
  for (const message of messages.filter(isBeingTaken)) {
    backend.later(TAKING_MS, () => develop(backend, conversation, message, nextPhoto().key))
  }
}

function isBeingTaken({ metadata }: StoredMessage): boolean {
  return [metadata?.imageGenerateStatus, metadata?.imageResendStatus].includes('processing')
}

function develop(backend: Backend, conversation: Conversation, message: StoredMessage, photo: string): void {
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
    imageUrl: `/media/images/generate/${photo}.svg?v=${randomUUID().slice(0, 8)}&lens=${lensFor(backend, message)}`,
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

function nextPhoto() {
  return PHOTOS[Math.floor(Math.random() * PHOTOS.length)] as (typeof PHOTOS)[number]
}

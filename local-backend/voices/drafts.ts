/*
 * Leads from uploaded material to a cloned voice: a draft is created, can be changed a few times
 * and is confirmed once it is ready. No job runs in between. A draft stores the moment at which it
 * is done and perhaps an error, and its status is worked out from these two when it is read. The
 * draft and the finished voice are joined by the voiceId, which is fixed at creation.
 */
import { randomUUID } from 'node:crypto'
import { batteryAssetsOf, spendVoiceCard } from '../battery/assets'
import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { LANGUAGES, previewTextsOf } from '../people/voices'
import { requireMaterial } from './material'
import { ownVoiceForClient, previewUrl, voicesIn, type StoredDraft } from './records'

type Body = Record<string, unknown>

export const PREVIEW_LIMIT = 5
export const MAX_PREVIEW_LETTERS = 100
const MAKING_MS = 4000

const noVoiceCard = () => new ApiFailure(402, 'voice_card_insufficient', '音色卡不足')

const readyAtOf = (backend: Backend) => Date.now() + (backend.settings.instant ? 0 : MAKING_MS)

export function createDraft(backend: Backend, userId: string, body: Body) {
  // Only looks at the balance; the card is spent in confirmDraft, so a draft that is never
  // confirmed costs nothing.
  if (batteryAssetsOf(backend, userId).asset.voiceCardBalance < 1) throw noVoiceCard()
  const objectKey = requireMaterial(backend, userId, body.objectKey)
  const ttsLanguage = languageOf(body.ttsLanguage)
  const draft: StoredDraft = {
    draftId: randomUUID(),
    voiceId: randomUUID(),
    ownerUserId: userId,
    objectKey,
    ttsLanguage,
    previewText: previewTextOf(body.previewText) || previewTextsOf(ttsLanguage).short,
    previewCount: 1,
    readyAt: readyAtOf(backend),
    errorMessage: nextError(backend, userId),
  }
  voicesIn(backend).drafts[draft.draftId] = draft
  backend.state.changed()
  return draftForClient(draft)
}

export function changeDraft(backend: Backend, userId: string, draftId: string, body: Body) {
  const draft = ownDraft(backend, userId, draftId)
  // A confirmed draft has a voice under the same voiceId and can no longer be changed.
  if (voicesIn(backend).own[draft.voiceId]) throw new ApiFailure(409, 'clone_draft_confirmed')
  // Creation counts as the first preview, so four changes are possible: the count goes from 1 to
  // 5, and the next request is refused.
  if (draft.previewCount >= PREVIEW_LIMIT) throw new ApiFailure(409, 'preview_generation_limit_reached')
  const previewText = previewTextOf(body.previewText)
  if (!previewText) throw new ApiFailure(400, 'preview_text_invalid')
  // Without a new key the stored one is checked again, since its material may be gone by now.
  draft.objectKey = requireMaterial(backend, userId, body.objectKey ?? draft.objectKey)
  draft.ttsLanguage = languageOf(body.ttsLanguage)
  draft.previewText = previewText
  draft.previewCount += 1
  draft.readyAt = readyAtOf(backend)
  draft.errorMessage = nextError(backend, userId)
  backend.state.changed()
  return draftForClient(draft)
}

/**
 * Hands out the planned error and deletes it, so that it strikes one making only and the next
 * attempt can succeed.
 */
function nextError(backend: Backend, userId: string): string | undefined {
  const { nextError: errors = {} } = voicesIn(backend)
  const error = errors[userId]
  delete errors[userId]
  return error
}

/** Costs one voice card, once. */
export function confirmDraft(backend: Backend, userId: string, draftId: string, body: Body) {
  const draft = ownDraft(backend, userId, draftId)
  const { own } = voicesIn(backend)
  const known = own[draft.voiceId]
  // Answers a repeated confirmation before the title and the card are looked at, so that a retry
  // is not charged again.
  if (known) return ownVoiceForClient(known)
  if (draft.readyAt > Date.now() || draft.errorMessage) throw new ApiFailure(409, 'clone_draft_not_ready')
  const { voiceId, ttsLanguage, previewText } = draft
  // Checked before the card is spent: a bad title must not cost anything.
  const displayTitle = checkTitle(body.displayTitle)
  spendVoiceCard(backend, userId, '保存复刻声音', noVoiceCard())
  const voice = { voiceId, ownerUserId: userId, displayTitle, ttsLanguage, ttsSpeed: 1, previewText }
  own[voiceId] = voice
  backend.state.changed()
  return ownVoiceForClient(voice)
}

export function ownDraft(backend: Backend, userId: string, draftId: string): StoredDraft {
  const draft = voicesIn(backend).drafts[draftId]
  // An unknown draft and another user's draft get the same answer, which does not tell whether the
  // id exists.
  if (draft?.ownerUserId !== userId) throw new ApiFailure(404, 'clone_draft_not_found')
  return draft
}

export function draftForClient({ draftId, voiceId, readyAt, ...draft }: StoredDraft) {
  const { previewText, ttsLanguage, previewCount, errorMessage = null } = draft
  const isDone = readyAt <= Date.now()
  // A planned error stays hidden until readyAt. Before that the status is PROCESSING and
  // errorMessage is null, as with a draft that will succeed.
  const isReady = isDone && !errorMessage
  return {
    draftId,
    voiceId,
    status: isReady ? 'READY' : isDone ? 'FAILED' : 'PROCESSING',
    previewAudioUrl: isReady ? previewUrl(voiceId, previewText) : '',
    previewText,
    ttsLanguage,
    previewCount,
    previewLimit: PREVIEW_LIMIT,
    displayTitle: '我的声音',
    errorMessage: isDone ? errorMessage : null,
  }
}

export function checkTitle(value: unknown): string {
  const title = text(value)
  // Spreading counts code points, so an emoji made of two UTF-16 units counts as one.
  if (!title || [...title].length > 20)
    throw new ApiFailure(400, 'display_title_invalid', '声音名称须为 1-20 个字')
  return title
}

export function languageOf(value: unknown): string {
  const language = text(value) || LANGUAGES[0].value
  if (!LANGUAGES.some((each) => each.value === language))
    throw new ApiFailure(400, 'tts_language_not_allowed')
  return language
}

/**
 * Empty text passes, and the caller decides: createDraft takes the language's short text instead,
 * changeDraft refuses.
 */
function previewTextOf(value: unknown): string {
  const words = text(value)
  if (words.length > MAX_PREVIEW_LETTERS) throw new ApiFailure(400, 'preview_text_invalid')
  return words
}

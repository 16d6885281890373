/*
 * Creates, loads and remakes the drafts of a cloned voice, and confirms them. The first three go
 * through requestDraft, which turns the server's item into a draft with every field filled, while
 * confirming returns the item as it came. They all rest on ttsRecord, which throws when nobody is
 * logged in, when the server refuses, or when the answer holds no item.
 */
import { CALL_LIMITS } from '@/platform/call-api'
import { oneOf, trimmedText, type Dictionary } from '@/platform/read-values'
import { cloneMaterialFields, type CloneMaterial } from './clone-material'
import { ttsRecord } from './tts-request'

/** A voice in the making; the server keeps it until it is confirmed. */
export interface CloneMaterialDraft {
  draftId: string
  status: 'PROCESSING' | 'READY' | 'FAILED'
  /** The new voice, speaking the preview text. */
  previewAudioUrl: string
  previewText: string
  ttsLanguage: string
  previewCount: number
  /** 0 when the server names none. */
  previewLimit: number
  displayTitle: string
  voiceId: string
  errorMessage: string
}

export interface CloneDraftOptions {
  file?: File
  reduceNoise?: boolean
  ttsLanguage?: string
  previewText?: string
}

const DRAFTS = '/v1/tts/voices/my/clone-material-drafts'
/**
 * The id is encoded to stay a single path segment: "a/b" becomes "a%2Fb".
 */
const draftPath = (draftId: string, step = '') => `${DRAFTS}/${encodeURIComponent(draftId)}${step}`

export function createMyCloneMaterialDraftFromPrepared(
  material: CloneMaterial,
  options: CloneDraftOptions = {},
): Promise<CloneMaterialDraft> {
  const body = { ...cloneMaterialFields(material, options.file), ...speechFields(options) }
  return requestDraft(`${DRAFTS}/from-object`, body)
}

export const loadMyCloneMaterialDraft = (draftId: string): Promise<CloneMaterialDraft> =>
  requestDraft(draftPath(draftId))

/** Has the voice speak another text, or with another accent. */
export function recloneMyCloneMaterialDraft(
  draftId: string,
  { material, ...options }: CloneDraftOptions & { material?: CloneMaterial },
): Promise<CloneMaterialDraft> {
  // Without an object key only the speech settings are sent, and a file given in the options is
  // then ignored.
  const body = {
    ...speechFields(options),
    ...(material?.objectKey && cloneMaterialFields(material, options.file)),
  }
  return requestDraft(draftPath(draftId, '/reclone-from-object'), body)
}

export const confirmDraft = (draftId: string, body: object): Promise<Dictionary> =>
  ttsRecord(draftPath(draftId, '/confirm'), 'item', {
    method: 'POST',
    body,
    once: true,
    limitMs: CALL_LIMITS.model,
  })

const speechFields = ({ reduceNoise, ttsLanguage, previewText }: CloneDraftOptions) => ({
  needNoiseReduction: reduceNoise === true,
  ttsLanguage,
  previewText,
})

async function requestDraft(path: string, body?: object): Promise<CloneMaterialDraft> {
  // Without a body no options are passed on, which is how loading differs from the two posts.
  return readDraft(
    await ttsRecord(path, 'item', body && { method: 'POST', body, once: true, limitMs: CALL_LIMITS.model }),
  )
}

const readDraft = (item: Dictionary): CloneMaterialDraft => ({
  draftId: trimmedText(item.draftId),
  status: oneOf(['PROCESSING', 'READY'], item.status) ?? 'FAILED',
  previewAudioUrl: trimmedText(item.previewAudioUrl),
  previewText: trimmedText(item.previewText),
  ttsLanguage: trimmedText(item.ttsLanguage),
  previewCount: Number(item.previewCount) || 0,
  previewLimit: Number(item.previewLimit) || 0,
  displayTitle: trimmedText(item.displayTitle),
  voiceId: trimmedText(item.voiceId),
  errorMessage: trimmedText(item.errorMessage),
})

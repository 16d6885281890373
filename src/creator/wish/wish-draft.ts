/*
 * Reads wish templates and wish drafts from the server and turns both into the one item shape that
 * the wish pages show. Templates arrive as loose dictionaries and drafts as a typed record; both
 * are first reduced to the same raw values, which a shared function then tidies. Fetching is
 * separate from converting, so callers map the answers themselves.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { Pronoun } from '@/characters/data/profile-readout-card'
import { signedInRequest } from '@/characters/data/signed-in-request'
import { fieldsOf, isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'
import { pronounForGender } from '../data/profile-dates'

/** The server's record of one wish. */
export interface WishDraft {
  id: string
  status: 'pending' | 'generated' | 'failed'
  /** Of the character that was made of it. */
  characterId?: string
  displayName: string
  structuredProfile: StructuredProfile
  ttsVoiceId?: string | null
  catalogPhotoUrl?: string
  answers?: { mode?: string; wishText?: string; sourceTemplateId?: string }
  /** Why there is nobody. */
  errorMessage?: string
  createdAt: string
}

/** Somebody as the wish pages show them: a template to wish for, or whom a wish brought. */
export interface WishTemplateItem {
  id: string
  pronoun: Pronoun
  prefill: {
    displayName: string
    portrait: string
    avatar: string
    ttsVoiceId: string | null
    profile: StructuredProfile
  }
  /** The portrait is a photo, not the avatar. */
  hasPhoto: boolean
  visual: { filter: string; objectPosition: string }
}

interface Appearance {
  id: string
  displayName: unknown
  structuredProfile: unknown
  ttsVoiceId: unknown
  photo: string
  avatar: string
}

/**
 * An empty photo lets the avatar stand in as the portrait and makes hasPhoto false. A profile that
 * isn't a dictionary becomes {}, so reading gender from it can't throw.
 */
function wishTemplateItem(given: Appearance): WishTemplateItem {
  const profile = isDictionary(given.structuredProfile) ? given.structuredProfile : {}
  return {
    id: given.id,
    pronoun: pronounForGender(profile.gender),
    prefill: {
      displayName: trimmedText(given.displayName),
      portrait: given.photo || given.avatar,
      avatar: given.avatar,
      ttsVoiceId: trimmedText(given.ttsVoiceId) || null,
      profile,
    },
    hasPhoto: given.photo !== '',
    visual: { filter: 'none', objectPosition: 'center 22%' },
  }
}

export function toWishTemplateItem(template: Record<string, unknown>): WishTemplateItem {
  const photo = trimmedText(template.referencePhotoUrl)
  const avatar = trimmedText(template.avatarUrl)
  const { displayName, structuredProfile, ttsVoiceId } = template
  return wishTemplateItem({
    id: textOf(template.id),
    displayName,
    structuredProfile,
    ttsVoiceId,
    photo,
    avatar,
  })
}

export function wishDraftItem(draft: WishDraft): WishTemplateItem {
  const photo = trimmedText(draft.catalogPhotoUrl)
  // A draft has one picture, which serves as portrait and avatar alike; without it both are empty.
  return wishTemplateItem({ ...draft, ttsVoiceId: draft.ttsVoiceId, photo, avatar: photo })
}

/** The template that was wished for, if it was one. */
export const wishedTemplateId = ({ answers }: WishDraft): string =>
  answers?.mode === 'template' ? (answers.sourceTemplateId ?? '') : ''

const BASE = '/v1/tuijian/wish-character'
/**
 * A finite number above zero passes: 12 gives 12, while 0, -3, NaN and '12' give null.
 */
const costOf = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : null

/**
 * A missing base price stays null, so callers can tell it from a price; a missing extra becomes 0,
 * so it can be added as it is.
 */
export async function fetchWishTemplates() {
  const answer = fieldsOf(await signedInRequest(`${BASE}/templates`))
  return {
    items: listOf(answer.items).filter(isDictionary),
    generationBatteryCost: costOf(answer.generationBatteryCost),
    multiImageBatteryExtra: costOf(answer.multiImageBatteryExtra) ?? 0,
  }
}

export async function fetchWishDraft(draftId: string): Promise<WishDraft> {
  // The id is encoded because it becomes one segment of the path. The cast below checks nothing:
  // an answer without a draft gives undefined, which polling treats like no answer yet.
  const answer = await signedInRequest(`${BASE}/drafts/${encodeURIComponent(draftId)}`)
  return fieldsOf(answer).draft as WishDraft
}

export async function fetchWishDrafts(): Promise<WishDraft[]> {
  return listOf(fieldsOf(await signedInRequest(`${BASE}/drafts`)).items) as WishDraft[]
}

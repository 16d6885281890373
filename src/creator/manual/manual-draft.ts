/*
 * Holds one user's unfinished form in module variables, so it outlives the page, and mirrors the
 * fields and photos to session storage under a key per user. bind has to come first: it picks the
 * owner and loads what was stored. After that save replaces the draft in memory and in storage,
 * and clear empties both. The picked avatar file stays in memory alone.
 */
import { ref } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import type { UploadedMedia } from '@/characters/data/characters-api'
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'

export interface ManualCreateDraft {
  displayName: string
  structuredProfile: StructuredProfile
  ttsVoiceId: string | null
  cultivationType: 'cultivate' | null
  referencePhotos: UploadedMedia[]
  updatedAt: number
}

const OLD_KEY = 'tuijian_manual_create_draft_v1'
const keyOf = (userId: string): string => `tuijian_manual_create_draft_v2:${encodeURIComponent(userId)}`
const storage = new SessionStorageAdapter()

/** The pictures that the page arranges; here, since they outlive the page. */
export const manualDraftPhotos = ref<UploadedMedia[]>([])
let owner = ''
let isOldGone = false
let draft: ManualCreateDraft | null = null
let avatar: File | null = null
/** Rises with every reset: uploads begun before are dropped. */
let generation = 0

/** A store that fails leaves the draft in memory. */
function ignoringFailure<Answer>(work: () => Answer): Answer | null {
  try {
    return work()
  } catch {
    return null
  }
}

function readPhotos(stored: unknown): UploadedMedia[] {
  const photos = listOf(stored).flatMap((each) => {
    const [objectKey, url] = isDictionary(each)
      ? [trimmedText(each.objectKey), trimmedText(each.url)]
      : ['', '']
    return objectKey && url ? [{ objectKey, url }] : []
  })
  // The first photo of an objectKey wins: keys a, b, a come back as a, b.
  return photos.filter(({ objectKey }, at) => photos.findIndex((each) => each.objectKey === objectKey) === at)
}

export function readManualDraft(userId: string): ManualCreateDraft | null {
  // A missing entry parses as null and broken JSON is swallowed to null, so both end as no draft.
  const stored = ignoringFailure((): unknown => JSON.parse(storage.getItem(keyOf(userId)) ?? 'null'))
  if (!isDictionary(stored)) return null
  return {
    displayName: textOf(stored.displayName),
    structuredProfile: isDictionary(stored.structuredProfile) ? { ...stored.structuredProfile } : {},
    ttsVoiceId: trimmedText(stored.ttsVoiceId) || null,
    cultivationType: stored.cultivationType === 'cultivate' ? 'cultivate' : null,
    referencePhotos: readPhotos(stored.referencePhotos),
    updatedAt: Number.isFinite(stored.updatedAt) ? Number(stored.updatedAt) : Date.now(),
  }
}

function reset(): void {
  generation += 1
  draft = null
  avatar = null
  manualDraftPhotos.value = []
}

export const manualDraft = {
  get current(): ManualCreateDraft | null {
    // The copy is shallow, so the nested profile and photo list are still those of the kept draft.
    return draft && { ...draft }
  },
  generation: (): number => generation,
  /** Kept in memory only. */
  get avatar(): File | null {
    return avatar
  },
  set avatar(file: File | null) {
    avatar = file
  },
  /** Each user has a draft of their own. */
  bind(userId: string): void {
    // Binding the same user again keeps the memory as it is, including the avatar, which storage
    // couldn't give back.
    if (userId === owner) return
    // Comes before the new owner's draft is read, so no avatar or photo of the previous user
    // carries over. That user's stored copy stays.
    reset()
    owner = userId
    if (!isOldGone) ignoringFailure(() => storage.removeItem(OLD_KEY))
    isOldGone = true
    draft = userId ? readManualDraft(userId) : null
    manualDraftPhotos.value = draft?.referencePhotos ?? []
  },
  save(changes: Omit<ManualCreateDraft, 'updatedAt'>): void {
    draft = { ...changes, updatedAt: Date.now() }
    // Without a user the owner is empty and the draft lives in memory only.
    if (owner) ignoringFailure(() => storage.setItem(keyOf(owner), JSON.stringify(draft)))
  },
  clear(): void {
    reset()
    if (owner) ignoringFailure(() => storage.removeItem(keyOf(owner)))
  },
}

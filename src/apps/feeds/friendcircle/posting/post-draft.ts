/*
 * Holds the one post being written, with its text, images and audience, and hands it on for
 * publishing. The state lives in the module and is shared by everybody who calls
 * `useFriendcirclePostDraft`. `publish` copies the draft into a pending post and a queued task and
 * then empties it, so the outcome is reported elsewhere. When the persona changes, its unfinished
 * draft moves into `setAside` and returns when that persona acts again. The audience is remembered
 * per identity and read back by `restoreVisibilityPreference`.
 */
import { computed, ref, watch } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { useWechat } from '@/core/root/use-wechat'
import { forgetOnUserChange, sessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { newClientId } from '@/platform/client-ids'
import type { FriendCircleVisibleFriend } from '../data/friendcircle-records'
import { pendingPostId, upsertPendingFriendCirclePost } from '../data/pending-posts'
import { draftImages, readyImages } from './draft-images'
import { queuePost } from './post-tasks'
import {
  readVisibility,
  storeVisibility,
  visibilityKey,
  type VisibilityChoice,
} from './visibility-preference'
import { stillFriends, visibleFriendsOf } from './visible-friends'

const body = ref('')
const publishing = ref(false)
const submitErrorText = ref('')
const visibility = ref<VisibilityChoice>({ mode: 'public', friends: [] })
/** Of the post being published: another attempt must not make a second one. */
let publishClientEventId: string | null = null
/**
 * The identity whose stored choice was last read, so that coming back to the page does not read it
 * again. Null makes the next restore read anew.
 */
let lastRestoredKey: string | null = null

const { previews, imageErrorText, resetImageDraft } = draftImages
const { characterId, virtualAccountId, displayName, avatarUrl } = useEffectiveMask()

const preferenceKey = () => visibilityKey(characterId.value, virtualAccountId.value)
const hasDraft = computed(() => Boolean(body.value.trim() || previews.value.length))
/**
 * With 3 previews and 2 ready images this is false: the post waits for the last image instead of
 * going out without it.
 */
const canPublish = computed(
  () =>
    !publishing.value &&
    hasDraft.value &&
    readyImages.value.length === previews.value.length &&
    (visibility.value.mode !== 'selected' || visibility.value.friends.length > 0),
)

/**
 * Takes a new object for every choice. `restoreVisibilityPreference` compares objects to see
 * whether the user has chosen while it was waiting, even if the mode is the same.
 */
function choose(choice: VisibilityChoice): void {
  visibility.value = choice
  storeVisibility(preferenceKey(), choice)
}

async function restoreVisibilityPreference(): Promise<void> {
  const key = preferenceKey()
  if (!key) {
    lastRestoredKey = null
    visibility.value = { mode: 'public', friends: [] }
    return
  }
  // A draft keeps the audience it was written for, so nothing is restored over it. The key is
  // noted before the await below, and a second call meanwhile returns here.
  if (key === lastRestoredKey || hasDraft.value) return
  lastRestoredKey = key
  const stored = readVisibility(key)
  // Only a stored list of friends needs the friend list; anything else is settled without waiting.
  // A "selected" without friends becomes public.
  if (stored?.mode !== 'selected' || !stored.friends.length) {
    visibility.value = { mode: stored?.mode === 'private' ? 'private' : 'public', friends: [] }
    return
  }
  const asked = visibility.value
  const chat = useWechat()
  // A failed load does not stop the restore; the check below then works with the friendships at
  // hand.
  await chat.loadFriendships(virtualAccountId.value!).catch(() => undefined)
  // Another identity, or the user has chosen meanwhile.
  if (preferenceKey() !== key || visibility.value !== asked) return
  // Friends who are gone are removed, and the shortened list is stored again. If 1 of 2 remains
  // the choice stays "selected"; if none does, it becomes public.
  const friends = stillFriends(stored.friends, visibleFriendsOf(chat.friendships()))
  choose(friends.length ? { mode: 'selected', friends } : { mode: 'public', friends: [] })
}

/** True when the post was handed on; how it went shows in the feed. */
function publish(): boolean {
  if (!canPublish.value) return false
  publishing.value = true
  submitErrorText.value = ''
  // Kept when an attempt fails, so the next one carries the same id; `resetDraft` clears it once
  // the post is handed on.
  publishClientEventId ??= newClientId()
  try {
    const [authorCharacterId, authorVirtualAccountId] = [characterId.value, virtualAccountId.value]
    if (!authorCharacterId || !authorVirtualAccountId || !sessionUserId.value) {
      // Thrown rather than returned, so that the catch below sets the error text and the draft
      // stays as it was.
      throw new Error('friendcircle_identity_missing')
    }
    const { mode, friends } = visibility.value
    const images = readyImages.value
    const pending = {
      id: pendingPostId(publishClientEventId),
      clientEventId: publishClientEventId,
      body: body.value.trim(),
      media: images,
      status: 'publishing' as const,
      errorText: '',
      authorDisplayName: displayName.value?.trim() || '朋友圈',
      authorAvatarUrl: avatarUrl.value,
      authorCharacterId,
      authorVirtualAccountId,
      createdAt: new Date().toISOString(),
    }
    const post = {
      body: pending.body,
      images,
      visibilityMode: mode,
      selectedFriendCharacterIds: friends.map((friend) => friend.characterId),
      selectedFriendVirtualAccountIds: friends.map((friend) => friend.virtualAccountId),
    }
    // The pending post enters the feed's list before its task is queued, so the entry is there
    // when the task reports on it. The draft is emptied last: an exception before that keeps the
    // text for another try.
    upsertPendingFriendCirclePost(pending)
    queuePost(pending, post)
    storeVisibility(preferenceKey(), visibility.value)
    resetDraft()
    return true
  } catch (error) {
    submitErrorText.value = friendlyErrorText(error, { fallback: '发布失败，请稍后重试' })
    return false
  } finally {
    publishing.value = false
  }
}

/** Who may see it stays chosen. */
function resetDraft(): void {
  body.value = ''
  submitErrorText.value = ''
  publishing.value = false
  publishClientEventId = null
  resetImageDraft()
}

interface SetAsideDraft {
  body: string
  images: (typeof previews)['value']
  /** As it was chosen for this text: what was private never goes out to everybody. */
  visibility: VisibilityChoice
}

/** What each persona has begun to write, while another one acts. */
const setAside = new Map<string, SetAsideDraft>()
// Runs synchronously, while `body`, `previews` and `visibility` still belong to the persona
// before. A later flush could let the new persona's text be stored under the old one.
watch(
  characterId,
  (now, before) => {
    if (before && hasDraft.value) {
      setAside.set(before, { body: body.value, images: previews.value, visibility: visibility.value })
    }
    // Emptied before `resetDraft`, so that clearing the tray does not touch the images just set
    // aside.
    previews.value = []
    resetDraft()
    visibility.value = { mode: 'public', friends: [] }
    // Lets the next restore read this persona's stored choice, unless a draft comes back below
    // with its own audience.
    lastRestoredKey = null
    const own = now ? setAside.get(now) : undefined
    if (!now || !own) return
    // Taken out of the map, as the live draft now owns it; the next change of persona puts it back
    // if there is still something in it.
    setAside.delete(now)
    body.value = own.body
    previews.value = own.images
    visibility.value = own.visibility
  },
  { flush: 'sync' },
)

function clearErrors(): void {
  submitErrorText.value = ''
  imageErrorText.value = ''
}

// Drafts of all personas go, not just the current one, so the next user finds nothing of the last.
forgetOnUserChange(() => {
  setAside.clear()
  resetDraft()
  visibility.value = { mode: 'public', friends: [] }
  lastRestoredKey = null
})

const draft = {
  ...draftImages,
  body,
  publishing,
  submitErrorText,
  visibilityMode: computed(() => visibility.value.mode),
  selectedVisibilityFriends: computed(() => visibility.value.friends),
  hasDraft,
  canPublish,
  displayError: computed(() => submitErrorText.value || imageErrorText.value),
  setVisibilityPublic: () => choose({ mode: 'public', friends: [] }),
  setVisibilityPrivate: () => choose({ mode: 'private', friends: [] }),
  // An empty list is accepted and stored, but `canPublish` stays false until a friend is in it.
  setSelectedVisibilityFriends: (friends: FriendCircleVisibleFriend[]) =>
    choose({ mode: 'selected', friends }),
  restoreVisibilityPreference,
  publish,
  resetDraft,
  clearErrors,
}

/** The one post that is being written; it outlives its page. */
export function useFriendcirclePostDraft() {
  return draft
}

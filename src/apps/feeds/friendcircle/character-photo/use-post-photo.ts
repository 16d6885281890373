/*
 * Holds a local copy of a post and follows its photo from the request to the finished image.
 * `request` and `poll` merge server answers into the copy, and the `kind` derived from it starts
 * and stops the polling. A post blocked for want of reference photos is checked again when the
 * page comes back to the front. The feed's own updates replace the copy unless they lag behind it.
 */
import { computed, onBeforeUnmount, shallowRef, watch } from 'vue'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useFriendcircle } from '@/core/root/use-friendcircle'
import { useIsTopPage } from '@/shell/navigation/use-is-top-page'
import { useDialog } from '@/ui/dialog/use-dialog'
import type { FriendCirclePost } from '../data/friendcircle-records'
import { batteryTextOf, classifyNpcPostImage } from './photo-kind'
import { hasReferencePhotos, markNpcTileVisible, referenceGeneration } from './reference-checks'

const POLL_MS = 2000

/** A character's photo: asked for by the user, then followed until it is there. */
export function usePostPhoto(given: () => FriendCirclePost) {
  const { api } = useFriendcircle()
  const { listCharacterReferencePhotos } = useCharactersRest()
  const { alert } = useDialog()
  const isVisible = useIsTopPage()

  /** Ahead of the feed, which may still tell an older state. */
  const post = shallowRef(given())
  const kind = computed(() => classifyNpcPostImage(post.value))
  const isRequesting = shallowRef(false)
  // Set by `request` and cleared once the dialog is shown, so a battery failure that only polling
  // finds is told once, and only after the user asked.
  let hasUserAsked = false

  function tellBattery(error: string | null | undefined): void {
    const message = batteryTextOf(error)
    if (!message || !hasUserAsked) return
    hasUserAsked = false
    void alert({ title: '暂时无法查看', message, confirmText: '知道了' })
  }

  function merge(newer: FriendCirclePost): void {
    const wasMade = post.value.imageStatus === 'processing'
    // An answer without `media` keeps the addresses already known.
    post.value = { ...post.value, ...newer, media: newer.media ?? post.value.media }
    if (wasMade && newer.imageStatus === 'idle') tellBattery(newer.imageError)
  }

  async function request(): Promise<void> {
    if (isRequesting.value) return
    isRequesting.value = true
    hasUserAsked = true
    try {
      const { item } = await api.requestPostImage(post.value.postId)
      if (!item) return
      merge(item)
      // `merge` may have told this already if the post was processing; the cleared `hasUserAsked`
      // then prevents a second dialog.
      if (item.imageStatus === 'idle') tellBattery(item.imageError)
    } catch (error) {
      const imageError = error instanceof Error ? error.message : ''
      if (!batteryTextOf(imageError)) return
      post.value = { ...post.value, imageStatus: 'idle', imageError }
      tellBattery(imageError)
    } finally {
      isRequesting.value = false
    }
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  async function poll(): Promise<void> {
    const { postId } = post.value
    const newer = await api.fetchPost(postId).catch(() => null)
    if (newer?.postId === post.value.postId) merge(newer)
    // An undefined `timer` means that polling was stopped during the call, for example by
    // unmounting, so nothing is scheduled. A failed call leaves the kind at `processing` and is
    // tried again after 2000 ms.
    if (kind.value === 'processing' && timer) timer = setTimeout(poll, POLL_MS)
  }
  function stopPolling(): void {
    clearTimeout(timer)
    timer = undefined
  }
  watch(
    kind,
    (now) => {
      stopPolling()
      if (now === 'processing') timer = setTimeout(poll, POLL_MS)
    },
    { immediate: true },
  )

  let check = 0
  async function checkReferences(): Promise<void> {
    if (kind.value !== 'upload' || !isVisible.value) return
    const mine = ++check
    const { authorCharacterId } = post.value
    const generation = referenceGeneration()
    const isThere = await hasReferencePhotos(generation, authorCharacterId, listCharacterReferencePhotos)
    // What the answer rests on may have changed during the wait, so it counts only for the latest
    // check, on a visible page, in the same generation and for the same blocked author.
    const isSame =
      mine === check &&
      isVisible.value &&
      generation === referenceGeneration() &&
      kind.value === 'upload' &&
      post.value.authorCharacterId === authorCharacterId
    if (isThere && isSame) post.value = { ...post.value, imageStatus: 'idle', imageError: '' }
  }
  watch(
    isVisible,
    (now, before) => {
      // `before` is undefined on the immediate first run, so a tile that starts hidden isn't
      // subtracted from a count it never joined. This comes before the check because it may raise
      // the generation that the check reads.
      if (now || before) markNpcTileVisible(now)
      void checkReferences()
    },
    { immediate: true },
  )

  watch(given, (newer) => {
    const { postId, imageStatus } = post.value
    if (newer.postId === postId) {
      // A `completed` copy yields only to `completed`, and a `processing` one only to `processing`
      // or `completed`. A feed that still says `idle` during the making is therefore ignored.
      const isBehind =
        (imageStatus === 'completed' && newer.imageStatus !== 'completed') ||
        (imageStatus === 'processing' &&
          newer.imageStatus !== 'processing' &&
          newer.imageStatus !== 'completed')
      if (isBehind) return
    } else hasUserAsked = false
    post.value = newer
    void checkReferences()
  })

  onBeforeUnmount(() => {
    stopPolling()
    // Only a tile that is counted at this moment may be taken off the count.
    if (isVisible.value) markNpcTileVisible(false)
  })
  return { post, kind, isRequesting, request }
}

/*
 * Supplies the cover and signature of a feed and the ways to change them. Both are derived from
 * the extras of the shell profile, so they follow that profile rather than a local copy. Changes
 * go through `save` as a function from the present surface to the next one, which lets each change
 * leave the other's fields alone. Cover and signature have separate busy flags, so one can be
 * saved during the other.
 */
import { computed, nextTick, ref } from 'vue'
import { errorSentence } from '@/core/error-sentence'
import { useShell } from '@/core/root/shell-profile'
import { useDialog } from '@/ui/dialog/use-dialog'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImage } from '@/ui/media/pick-image'
import { uploadImage } from '@/ui/media/upload-image'
import { coverUrlOf, feedSurface, resolveFriendCircleSignature, saveFeedSurface } from './feed-surface'
import type { FeedSurface } from './feed-surface'
import type { SignatureChange } from './FriendCircleSignatureSheet.vue'

/** Cover and signature of the feed that is shown. */
export function useFeedSurface(characterId: () => string | null) {
  const { profile } = useShell()
  const { alert } = useDialog()
  const coverSaving = ref(false)
  const signatureSaving = ref(false)
  const signatureOpen = ref(false)

  const coverUrl = computed(() => coverUrlOf(feedSurface(profile.value?.extras, characterId())))
  const signature = computed(() => resolveFriendCircleSignature(profile.value?.extras, characterId()))

  /** The feed is remembered: the user may look at another one before the answer comes. */
  async function save(feed: string | null, change: (now: FeedSurface) => FeedSurface): Promise<boolean> {
    // A `false` result is told to the user here, while a thrown error is left to the caller's
    // `catch`, so one failure doesn't raise two alerts.
    if (await saveFeedSurface(feed, change)) return true
    void alert({ title: '未登录或当前面具不可用，未保存' })
    return false
  }

  async function changeCover(): Promise<void> {
    if (coverSaving.value) return
    const feed = characterId()
    await nextTick()
    try {
      const file = await pickImage({
        source: 'prompt',
        accept: 'image/jpeg,image/png,image/webp',
        targetBytes: 2 * 1024 * 1024,
        maxEdge: 1920,
      })
      // Without a file nothing is uploaded or saved, and no alert appears.
      if (!file) return
      // Set after the pick, so the cover doesn't count as saving while the user is still choosing.
      coverSaving.value = true
      const { objectKey, url } = await uploadImage(file, 'friendcircle-cover')
      // Key and address are stored together, because `coverUrlOf` gives no cover for an address
      // without its key.
      await save(feed, (now) => ({ ...now, coverImageObjectKey: objectKey, coverImageUrl: url }))
    } catch (error) {
      void alert({ title: imagePickErrorText(error, '封面更换失败，请换一张图片') })
    } finally {
      coverSaving.value = false
    }
  }

  async function clearCover(): Promise<void> {
    if (coverSaving.value) return
    coverSaving.value = true
    try {
      // Takes out the two cover fields and keeps the rest, so a signature on the same surface
      // survives.
      await save(characterId(), ({ coverImageObjectKey: _key, coverImageUrl: _url, ...kept }) => kept)
    } catch {
      // The cover is still there.
    } finally {
      coverSaving.value = false
    }
  }

  async function saveSignature(change: SignatureChange): Promise<void> {
    if (signatureSaving.value) return
    // An empty change closes the sheet without saving.
    if (!change) {
      signatureOpen.value = false
      return
    }
    signatureSaving.value = true
    try {
      const isSaved = await save(characterId(), (now) => {
        // All three signature fields go first, so no old one can contradict the new choice: a text
        // saved after hiding drops `signatureHidden`, and hiding drops the old text and alignment.
        const { signature: _text, signatureAlign: _align, signatureHidden: _hidden, ...kept } = now
        return 'hidden' in change
          ? { ...kept, signatureHidden: true }
          : { ...kept, signature: change.text, signatureAlign: change.align }
      })
      // After a refusal or an error the sheet stays open, and the user can try again.
      if (isSaved) signatureOpen.value = false
    } catch (error) {
      void alert({ title: errorSentence(error, '签名保存失败，请稍后重试') })
    } finally {
      signatureSaving.value = false
    }
  }

  return {
    coverUrl,
    signature,
    coverSaving,
    signatureSaving,
    signatureOpen,
    changeCover,
    clearCover,
    saveSignature,
  }
}

/*
 * Holds the text and pictures of a wish that is being written. Text goes to the draft store as it
 * changes and is read back when a composer is set up, while pictures live in memory. Changes
 * replace the whole draft object, because a shallow ref doesn't notice a change inside it.
 */
import { computed, onScopeDispose, shallowRef } from 'vue'
import { draftOf, saveDraft } from '@/core/drafts'

export interface WishComposerImage {
  file: File
  /** An object URL, released by whoever drops the picture. */
  previewUrl: string
}

export interface WishComposerDraft {
  text: string
  images: readonly WishComposerImage[]
}

export const WISH_TEXT_MAX_LENGTH = 1000
export const WISH_IMAGES_MAX = 5

/** A wish may be made of pictures alone. */
export const wishComposerHasContent = ({ text, images }: WishComposerDraft): boolean =>
  text.trim() !== '' || images.length > 0

/**
 * Trimmed before it is cut, so spaces at the front use up none of the 1000 characters.
 */
export const wishTextForSubmit = ({ text }: WishComposerDraft): string =>
  text.trim().slice(0, WISH_TEXT_MAX_LENGTH)

const release = (images: readonly WishComposerImage[]) =>
  images.forEach(({ previewUrl }) => URL.revokeObjectURL(previewUrl))

const PLACE = 'wish'

/** What the user has put into the bottle so far. The words wait there until they are wished. */
export function useWishComposerDraft() {
  const draft = shallowRef<WishComposerDraft>({ text: draftOf(PLACE), images: [] })

  function setText(text: string): void {
    draft.value = { ...draft.value, text }
    saveDraft(PLACE, text)
  }

  function empty(): void {
    release(draft.value.images)
    draft.value = { text: '', images: [] }
  }
  // The pictures go with the scope; the saved text stays, unlike after reset.
  onScopeDispose(empty)

  return {
    draft,
    canGenerate: computed(() => wishComposerHasContent(draft.value)),
    setText,
    reset(): void {
      empty()
      saveDraft(PLACE, '')
    },
    addImages(files: readonly File[]): void {
      const { images, text } = draft.value
      // With 3 pictures there, 4 new files become slice(0, 2) and the last two are left out; at 5
      // nothing is added.
      const added = files.slice(0, WISH_IMAGES_MAX - images.length)
      if (!added.length) return
      const previews = added.map((file) => ({ file, previewUrl: URL.createObjectURL(file) }))
      draft.value = { text, images: [...images, ...previews] }
    },
    removeImage(index: number): void {
      const { images, text } = draft.value
      release(images.slice(index, index + 1))
      draft.value = { text, images: images.filter((_, at) => at !== index) }
    },
  }
}

/*
 * Holds the state of a form that makes a lens, from picking a photo or typing a prompt to the
 * request that creates it. submit goes through source, which uploads the photo or takes the prompt
 * and returns the part of the request that differs between the two. The wish carries a request id
 * that outlives failed tries. Picking and saving block each other through isBusy, and disposal of
 * the scope frees the preview and keeps a late lens from being handed on.
 */
import { computed, onScopeDispose, readonly, ref, shallowRef, watch, type Ref } from 'vue'
import type { LensTrait, UserImageLens } from '@/characters/data/image-lenses'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { newClientId } from '@/platform/client-ids'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImages } from '@/ui/media/pick-images'
import { uploadLensImage } from '@/ui/media/upload-image'
import { lensCreateErrorText } from './lens-create-error-text'
import {
  defaultUserLensName,
  firstCharacters,
  LENS_NAME_LENGTH,
  LENS_PROMPT_LENGTH,
  lensDisplayNameInput,
} from './lens-options'

const PHOTO = { accept: 'image/*', limit: 1, maxEdge: 2048, targetBytes: 2 * 1024 * 1024 }
const UPLOAD_FAILED = '照片上传失败，请重试'

/**
 * One picking of a photo. previewUrl is an object URL that has to be revoked, on replacement or on
 * disposal. Picking the same file again makes a new requestId.
 */
interface PickedPhoto {
  file: File
  previewUrl: string
  /** Repeated with every try, so that the server makes one lens of them. */
  requestId: string
}

export interface LensMakingOptions {
  traits: readonly { id: LensTrait }[]
  /**
   * Read once, for the suggested name, while lensMax is called at the time of a failure.
   */
  ordinal: number
  lensMax: () => number
  onCreated: (lens: UserImageLens) => void
}

/** Makes a lens from a photo whose style it takes over, or from a description. */
export function useLensMaking({ traits, ordinal, lensMax, onCreated }: LensMakingOptions) {
  const rest = useCharactersRest()
  const kind = ref<'photo' | 'prompt'>('photo')
  const photo = shallowRef<PickedPhoto | null>(null)
  const prompt = ref('')
  const name = ref(defaultUserLensName(ordinal))
  // Portrait if it is offered, else the first trait. With no traits it starts empty, which keeps
  // canSubmit false.
  const trait = ref<LensTrait | ''>((traits.find(({ id }) => id === 'portrait') ?? traits[0])?.id ?? '')
  const isPicking = ref(false)
  const isSaving = ref(false)
  const errorText = ref('')
  const promptRequestIds = new Map<string, string>()
  // Tells a pick that is still running not to create a preview URL, which nothing would revoke
  // after the disposal.
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    if (photo.value) URL.revokeObjectURL(photo.value.previewUrl)
  })

  const isBusy = computed(() => isPicking.value || isSaving.value)
  const hasInput = computed(() =>
    kind.value === 'photo' ? photo.value !== null : prompt.value.trim() !== '',
  )
  const canSubmit = computed(
    () => hasInput.value && trait.value !== '' && name.value.trim() !== '' && !isBusy.value,
  )

  limitLength(prompt, LENS_PROMPT_LENGTH)
  limitLength(name, LENS_NAME_LENGTH)

  async function pickPhoto(): Promise<void> {
    if (isBusy.value) return
    isPicking.value = true
    errorText.value = ''
    try {
      const [file] = await pickImages(PHOTO)
      // Without a new file the earlier photo stays in use, so its URL may be revoked only after
      // this line.
      if (!file || isGone) return
      if (photo.value) URL.revokeObjectURL(photo.value.previewUrl)
      photo.value = { file, previewUrl: URL.createObjectURL(file), requestId: newClientId() }
    } catch (error) {
      errorText.value = imagePickErrorText(error, '照片无法读取，请换一张图片')
    } finally {
      isPicking.value = false
    }
  }

  /** The same words, name and trait are the same wish. */
  function promptRequestId(...wish: string[]): string {
    // JSON keeps the borders between the parts: "a", "bc" and "ab", "c" give different keys, which
    // plain joining would not.
    const key = JSON.stringify(wish)
    const id = promptRequestIds.get(key) ?? newClientId()
    // Kept as long as the form, so going back to earlier words finds their id again.
    promptRequestIds.set(key, id)
    return id
  }

  /** Null after a failed upload, which has told of itself. */
  async function source(displayName: string) {
    // canSubmit demands a photo for the photo kind, so the second condition mainly narrows the
    // type for the code below.
    if (kind.value === 'prompt' || !photo.value) {
      const promptText = prompt.value.trim()
      const clientRequestId = promptRequestId(promptText, displayName, trait.value)
      return { kind: 'prompt' as const, promptText, clientRequestId }
    }
    // Read together before the upload, so the file and the id belong to the same picking. The
    // upload runs again with each try, while the id stays.
    const { file, requestId } = photo.value
    try {
      const { objectKey } = await uploadLensImage(file, 'user-image-lens')
      return { objectKey, clientRequestId: requestId }
    } catch (error) {
      errorText.value = imagePickErrorText(error, UPLOAD_FAILED)
      return null
    }
  }

  async function submit(): Promise<void> {
    // Copied before anything is awaited, as the name is below, so a change made during the upload
    // doesn't reach this request. The check that follows also rules out the empty trait.
    const chosenTrait = trait.value
    if (!canSubmit.value || !chosenTrait) return
    isSaving.value = true
    errorText.value = ''
    try {
      const displayName = lensDisplayNameInput(name.value)
      const made = await source(displayName)
      // The error text is set by now, and finally still ends the saving state.
      if (!made) return
      const request = { ...made, displayName, description: '', trait: chosenTrait }
      const { lens } = await rest.createUserImageLens(request)
      if (!isGone) onCreated(lens)
    } catch (error) {
      errorText.value = lensCreateErrorText(error, lensMax())
    } finally {
      isSaving.value = false
    }
  }

  return {
    kind,
    photo: readonly(photo),
    prompt,
    name,
    trait,
    isPicking: readonly(isPicking),
    isSaving: readonly(isSaving),
    isBusy,
    canSubmit,
    errorText: readonly(errorText),
    pickPhoto,
    submit,
  }
}

/** A field's model changes only once an input method has composed, so its letters aren't cut. */
function limitLength(text: Ref<string>, limit: number): void {
  // Writes to the ref that it watches. The second run finds the text short enough and writes the
  // same value, which triggers nothing, so it ends there.
  watch(text, (typed) => (text.value = firstCharacters(typed, limit)))
}

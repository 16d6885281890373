/*
 * Lets the user pick images and keeps them in memory, each with a new id and an object URL for
 * showing it. A URL is revoked when its photo is removed, the list is cleared or the component
 * unmounts. Call it during a component's setup, since it registers an unmount hook.
 */
import { onBeforeUnmount, ref } from 'vue'
import { newClientId } from '@/platform/client-ids'
import { pickImages } from '@/ui/media/pick-images'

/** An entry holds one photo. */
const MOST = 1

/** The photos of an entry that isn't saved yet. */
export function usePhotoDraft() {
  const photos = ref<{ id: string; url: string; file: File }[]>([])
  let isGone = false

  function clear(): void {
    for (const { url } of photos.value) URL.revokeObjectURL(url)
    photos.value = []
  }
  onBeforeUnmount(() => {
    isGone = true
    clear()
  })

  return {
    photos,
    clear,
    async add(): Promise<void> {
      const files = await pickImages({ limit: MOST - photos.value.length })
      // The picker can resolve after unmounting; URLs made then would stay allocated, because the
      // clean-up has already run.
      if (isGone) return
      const picked = files.map((file) => ({ id: newClientId(), url: URL.createObjectURL(file), file }))
      photos.value = [...photos.value, ...picked]
    },
    remove(id: string): void {
      const photo = photos.value.find((each) => each.id === id)
      if (photo) URL.revokeObjectURL(photo.url)
      photos.value = photos.value.filter((each) => each !== photo)
    },
  }
}

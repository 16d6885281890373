/*
 * Supplies the lens tiles, first from the cache and then from the server, and keeps the chosen key
 * on a tile that exists. `load` and `change` replace `list`, the tiles are computed from it, and a
 * watcher on the tiles corrects the key. `latest` decides between the loads of this component; the
 * sequence numbers of the cache also decide between a load and a change made in the meantime.
 */
import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import { lensGridOptions, type LensGridOption } from '@/apps/chat/lenses/lens-options'
import type { ImageLensTrait, UserImageLens } from '@/characters/data/image-lenses'
import type { WriterPortraitLenses } from '@/characters/data/writer-portraits'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { getSessionUserId } from '@/core/session/access'
import { writerPortraitLensCache as cache } from './lens-cache'

interface Parts {
  /** The list is on the screen. */
  isShown: () => boolean
  /** Made a moment ago; the server's list may not have it yet. */
  createdLens: () => UserImageLens | null
  lensKey: () => string
  onLensKey: (key: string) => void
  onTraits: (traits: ImageLensTrait[]) => void
}

/** The styles for a photo: at once those of the last visit, then the server's. */
export function usePortraitLenses({ isShown, createdLens, lensKey, onLensKey, onTraits }: Parts) {
  const { listWriterPortraitLenses } = useCharactersRest()
  const list = shallowRef<WriterPortraitLenses | null>(null)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let latest = 0
  // An answer that comes after the unmount no longer matches its number and is dropped.
  onBeforeUnmount(() => (latest += 1))

  const options = computed<LensGridOption[]>(() => {
    if (!list.value) return []
    const { lenses, userLenses } = list.value
    const own = lensGridOptions({ lenses: [], userLenses })
    const official = lenses.map((lens): LensGridOption => ({
      ...lens,
      key: `official:${lens.id}`,
      kind: 'official',
      promptPreview: '',
      description: '',
      userLensKind: 'photo',
    }))
    // The order counts below: without a default tile the first one is chosen, so the user's own go
    // before the official ones.
    return [...own, ...official]
  })

  function take(next: WriterPortraitLenses): void {
    list.value = next
    onTraits(next.traits)
  }

  /** A change of the user's own, which the next visit shows too. */
  function change(patch: Partial<WriterPortraitLenses>): void {
    if (!list.value) return
    // A shallowRef doesn't notice changes inside its value, so the list is replaced as a whole.
    list.value = { ...list.value, ...patch }
    // The write takes a newer number than any load already begun. If a load holds 4 and this write
    // gets 5, the cache refuses the load's answer and the old list can't undo the change.
    cache.write(getSessionUserId(), list.value)
  }

  async function load(): Promise<void> {
    const mine = (latest += 1)
    const userId = getSessionUserId()
    // Reserved before the request goes out, so that the order of beginning counts and not the
    // order of arrival.
    const seq = cache.reserve(userId)
    isLoading.value = true
    hasFailed.value = false
    try {
      const answer = await listWriterPortraitLenses()
      if (mine !== latest || userId !== getSessionUserId()) return
      // The cache keeps nothing for an empty user id, so the answer is then taken without asking
      // it.
      if (!userId || cache.commit(userId, answer, seq)) take(answer)
    } catch {
      // With tiles from an earlier list on the screen, a failed load stays silent.
      if (mine === latest) hasFailed.value = !options.value.length
    } finally {
      if (mine === latest) isLoading.value = false
    }
  }

  // Has to come before the watchers, whose immediate runs already use the list.
  const cached = cache.read(getSessionUserId())
  if (cached) take(cached)
  watch([isShown, createdLens], ([shown]) => void (shown && load()), { immediate: true })
  watch(createdLens, (lens) => {
    const own = list.value?.userLenses ?? []
    if (lens && !own.some(({ id }) => id === lens.id)) change({ userLenses: [...own, lens] })
  })
  watch(
    [options, lensKey],
    ([tiles, key]) => {
      // Before there is a list, the key is left alone. After that a key without a tile moves to
      // the default tile, else to the first, else to ''.
      if (!list.value || tiles.some((tile) => tile.key === key)) return
      onLensKey((tiles.find(({ isDefault }) => isDefault) ?? tiles[0])?.key ?? '')
    },
    { immediate: true },
  )

  const removeOwn = (id: string): void =>
    change({ userLenses: (list.value?.userLenses ?? []).filter((lens) => lens.id !== id) })

  return {
    options,
    isLoading,
    isLoaded: computed(() => list.value !== null),
    hasFailed,
    load,
    removeOwn,
    /** The server no longer knows it. */
    invalidateLens(kind: 'user' | 'official', id: string): void {
      // The removal goes before the load: the load then reserves the higher number, and its answer
      // is still accepted.
      if (kind === 'user') removeOwn(id)
      else change({ lenses: (list.value?.lenses ?? []).filter((lens) => lens.id !== id) })
      void load()
    },
  }
}
